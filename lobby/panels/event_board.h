#pragma once
// The event board: the harbour's notice, the day's attendance, the boost, and the limited event with its points.

#include "core/game.h"

class EventBoard : public Component {
public:
	// It greets the player until the day's reward is taken. A run that wants the home free switches that off.
	static inline bool OpensByItself = true;

	void Event_Start();
	void Event_TypeClick(Obj Target);
	void Event_EventTypeClick(Obj Target);
	void Event_BoostDirect();
	void Event_AttendanceClick(Obj Target);
	void Event_LimitEventRefresh();
	void Event_DetailClick();
	void Event_PointAccRefresh();
	void Event_PointStoreRefresh();
	void Event_PointStorePurchase(int Num);

private:
	Obj RT_Event_TypeSelect;
};
