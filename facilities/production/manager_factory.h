#pragma once
// The factory's screen: it turns stone, wood and supplies into plates, and gold into consumables, both at once.

#include "core/game.h"

struct EventStatus_Boost;

class Manager_Factory : public Component {
public:
	Obj RT_Factory;
	Obj RT_Factory_TypeSelect;
	Obj Factory_Consumable_Select; // stays chosen while the factory is closed

	void Factory_Start();
	Routine Factory_EndPresentation();
	void Factory_TypeClick(Obj Target);
	void ShowTab();    // with its count at 1
	void WatchBoost(); // every frame

	void Factory_PlateResourceRefresh();
	void Factory_ConsumableClick(Obj Target);
	void Factory_ConsumableResourceRefresh();
	void Factory_Produce(std::string Type);

private:
	void Factory_PlateRefresh() const;
	bool MakePlates(int units) const;
	void Factory_PlateProduceResult(const OrderedMap<int> &List, int units) const;

	void Factory_ConsumableRefresh() const;
	void Factory_ConsumableInfoRefresh() const;
	bool MakeConsumables(int units) const;
	void Factory_ConsumableResultSetting(std::string_view Index, int Count, int units) const;

	const EventStatus_Boost *m_Boost = nullptr; // by which the prices were shown
};
