#pragma once
// The tab on which a crew or a commander is fed (content/scenes/main/cards/equipment/feeding.xml): proficiency, what has
// been gained since the tab was opened, and a row for each food.

#include "core/game.h"

class FeedingPanel : public Component {
public:
	struct Eater {
		int Proficiency = 0, Experience = 0;
		int Needed = 0; // for the next point
	};

	void Start(const Eater &eater);
	// After a meal of that row's food.
	void ShowMeal(const Eater &eater, int food, int count);
	// Helpings of that food up to the next point; 0 without any, and at the top.
	int ExpCalculate(int food) const;

private:
	void ShowProgress() const;
	void ShowFoods() const;

	Eater m_Eater;
	int GetExp = 0, GetProficiency = 0;
};
