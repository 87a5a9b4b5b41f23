#pragma once
// Numbers by name. Whatever changes a ship or an aircraft (a part, a flag, a crew's skill) names a block
// of its specification and a key in it: "MainGun" and "Damage". A name that nothing bears, and a block
// that is not in use, reads 0 and takes no change, so that a line can be offered to every ship.

#include <limits>
#include <span>

#include "core/game.h"

constexpr float kKnotToMetrePerSecond = 0.514444f;

// A rate of 0 is a weapon that never fires.
inline float ReloadSeconds(float roundPerMin)
{
	return roundPerMin > 0 ? 60 / roundPerMin : std::numeric_limits<float>::infinity();
}

// The values that the percentages of one layer of buffs refer to: those that stood before its first line.
// Only what the layer touches is kept, because a battle recalculates every ship five times a second.
class LayerOrigin {
public:
	float Of(const void *number, float current)
	{
		for(const auto &[place, value] : m_Kept)
			if(place == number)
				return value;
		m_Kept.emplace_back(number, current);
		return current;
	}
	void NextLayer() { m_Kept.clear(); }

private:
	std::vector<std::pair<const void *, float>> m_Kept;
};

// Percentages come as "Per_Multiply"; every other word adds the value as it stands.
inline float CalBuffValue(std::string_view calType, float calValue, float originValue, float currentValue)
{
	if(calType == "Per_Multiply")
		return currentValue + (calValue * 0.01f) * originValue;
	return currentValue + calValue;
}

enum class StatForm : uint8_t { Int, Float, IntList, FloatList };

// One number of a block, or a list with one for each kind of gun: a buff changes all, a reader gets the first.
struct StatNumber {
	uint16_t offset;
	StatForm form;
};

struct Stat {
	std::string_view key;
	StatNumber read;
	std::array<StatNumber, 3> changed;
	int changedCount = 1;

	Stat(std::string_view key, StatNumber number) : key(key), read(number), changed{number} {}
	Stat(std::string_view key, StatNumber read, std::array<StatNumber, 3> changed)
	    : key(key), read(read), changed(changed), changedCount(3)
	{}
	float Read(const void *block) const;
	void Buff(void *block, std::string_view calType, float calValue, LayerOrigin &origin) const;
};

using StatTable = std::span<const Stat>;
const Stat *FindStat(StatTable stats, std::string_view key);

template<class T>
constexpr StatForm FormOf()
{
	if constexpr(std::is_same_v<T, int>)
		return StatForm::Int;
	else if constexpr(std::is_same_v<T, float>)
		return StatForm::Float;
	else if constexpr(std::is_same_v<T, std::vector<int>>)
		return StatForm::IntList;
	else {
		static_assert(std::is_same_v<T, std::vector<float>>, "a stat is a number or a list of numbers");
		return StatForm::FloatList;
	}
}

#define STAT_NUMBER(Block, Key)                                                                                                  \
	StatNumber { uint16_t(offsetof(Block, Key)), FormOf<decltype(Block::Key)>() }
#define STAT(Block, Key) Stat{#Key, STAT_NUMBER(Block, Key)},

// What every block of a specification can do. The block names its keys in Stats().
template<class Block>
struct SpecBlock {
	bool InUse() const
	{
		if constexpr(requires(const Block &block) { block.UseCheck; })
			return Self().UseCheck;
		else
			return true;
	}
	float GetStatus(std::string_view statusType) const
	{
		const Stat *stat = InUse() ? FindStat(Block::Stats(), statusType) : nullptr;
		return stat ? stat->Read(&Self()) : 0;
	}
	void SetBuffStatus(std::string_view statusType, std::string_view calType, float calValue, LayerOrigin &originValue)
	{
		if(const Stat *stat = InUse() ? FindStat(Block::Stats(), statusType) : nullptr)
			stat->Buff(static_cast<Block *>(this), calType, calValue, originValue);
	}

private:
	const Block &Self() const { return static_cast<const Block &>(*this); }
};

// The blocks of a whole specification, by name.
struct StatBlock {
	std::string_view name;
	size_t offset;
	StatTable stats;
	bool (*inUse)(const void *block);
};
using StatBlocks = std::span<const StatBlock>;
float ReadStat(StatBlocks blocks, const void *spec, std::string_view category, std::string_view type);
void BuffStat(StatBlocks blocks, void *spec, std::string_view category, std::string_view type, std::string_view calType,
              float calValue, LayerOrigin &origin);

#define STAT_BLOCK(Spec, Name)                                                                                                   \
	StatBlock{#Name, offsetof(Spec, Name), decltype(Spec::Name)::Stats(),                                                        \
	          [](const void *block) { return static_cast<const decltype(Spec::Name) *>(block)->InUse(); }},

// Access to any stat of a specification that names its blocks in Blocks().
template<class Spec>
struct StatAccess {
	float GetStatus(std::string_view statusCategory, std::string_view statusType) const
	{
		return ReadStat(Spec::Blocks(), static_cast<const Spec *>(this), statusCategory, statusType);
	}
	void SetBuffStatus(std::string_view statusCategory, std::string_view statusType, std::string_view calType, float calValue,
	                   LayerOrigin &originValue)
	{
		BuffStat(Spec::Blocks(), static_cast<Spec *>(this), statusCategory, statusType, calType, calValue, originValue);
	}
};

// Anti-air guns and aircraft start at a ninth of their table values and have them whole at level 99.
inline float AirLevelFactor(int level) { return float(level) / 99 * 0.9f + 0.1f; }

// How far from the aim point shells and bombs may fall, in the running battle's scale.
float ScatterRadius(float precision);
