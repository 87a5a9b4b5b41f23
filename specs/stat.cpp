/*
 * Reads and changes numbers in a specification by name. ReadStat and BuffStat find the block,
 * check that it is in use, find the key in its table, and hand the block's address to Stat, which
 * reaches the number through its byte offset. An unknown name or an unused block ends the search
 * with null, and thus with 0 or no change.
 */
#include "specs/stat.h"

#include "specs/surroundings.h"

namespace {

// Nothing checks the type here: T must be the member's real type, which FormOf derives when the
// table is built.
template<class T>
T &At(void *block, StatNumber number)
{
	return *reinterpret_cast<T *>(static_cast<char *>(block) + number.offset);
}
template<class T>
const T &At(const void *block, StatNumber number)
{
	return *reinterpret_cast<const T *>(static_cast<const char *>(block) + number.offset);
}

// Readers get the first kind of gun's number, and a ship without guns has an empty list, which
// reads 0.
template<class T>
float First(const std::vector<T> &list)
{
	return list.empty() ? 0 : float(list.front());
}

} // namespace

float Stat::Read(const void *block) const
{
	switch(read.form) {
	case StatForm::Int:
		return float(At<int>(block, read));
	case StatForm::Float:
		return At<float>(block, read);
	case StatForm::IntList:
		return First(At<std::vector<int>>(block, read));
	case StatForm::FloatList:
		return First(At<std::vector<float>>(block, read));
	}
	return 0;
}

void Stat::Buff(void *block, std::string_view calType, float calValue, LayerOrigin &origin) const
{
	// A whole number drops its fraction after each line.
	auto change = [&](auto &number) {
		using Number = std::remove_reference_t<decltype(number)>;
		// Percentages refer to the layer's starting value. An int of 105 with two lines of 10%
		// becomes 115, then 115 + 10.5 = 125, not 126. The origin is kept by the number's address,
		// so lists must not be resized within a layer.
		number = Number(CalBuffValue(calType, calValue, origin.Of(&number, float(number)), float(number)));
	};
	// One key may change up to three numbers, though Read returns a single one.
	for(int i = 0; i < changedCount; i++)
		switch(changed[size_t(i)].form) {
		case StatForm::Int:
			change(At<int>(block, changed[size_t(i)]));
			break;
		case StatForm::Float:
			change(At<float>(block, changed[size_t(i)]));
			break;
		case StatForm::IntList:
			for(int &number : At<std::vector<int>>(block, changed[size_t(i)]))
				change(number);
			break;
		case StatForm::FloatList:
			for(float &number : At<std::vector<float>>(block, changed[size_t(i)]))
				change(number);
			break;
		}
}

const Stat *FindStat(StatTable stats, std::string_view key)
{
	for(const Stat &stat : stats)
		if(stat.key == key)
			return &stat;
	return nullptr;
}

namespace {

const StatBlock *FindInUse(StatBlocks blocks, const void *spec, std::string_view name)
{
	for(const StatBlock &block : blocks)
		if(block.name == name)
			return block.inUse(static_cast<const char *>(spec) + block.offset) ? &block : nullptr;
	return nullptr;
}

} // namespace

float ReadStat(StatBlocks blocks, const void *spec, std::string_view category, std::string_view type)
{
	const StatBlock *block = FindInUse(blocks, spec, category);
	const Stat *stat = block ? FindStat(block->stats, type) : nullptr;
	return stat ? stat->Read(static_cast<const char *>(spec) + block->offset) : 0;
}

void BuffStat(StatBlocks blocks, void *spec, std::string_view category, std::string_view type, std::string_view calType,
              float calValue, LayerOrigin &origin)
{
	const StatBlock *block = FindInUse(blocks, spec, category);
	if(const Stat *stat = block ? FindStat(block->stats, type) : nullptr)
		stat->Buff(static_cast<char *>(spec) + block->offset, calType, calValue, origin);
}

float ScatterRadius(float precision)
{
	const BattleView *battle = RunningBattle();
	// A precision of 100 gives a radius of 100 before scaling and 400 gives 50: four times the
	// precision halves the scatter. Outside a battle the scale is 1.
	return std::sqrt(1 / (precision / 100 / 10000)) * (battle ? battle->ScaleFactor() : 1);
}
