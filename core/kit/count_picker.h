#pragma once
// How many of something the player wants: a slider between a minus and a plus (content/ui/count.xml). The count
// runs from 1 to the limit, so 0 can't be confirmed by mistake; it is 0 only while the limit is.

#include "core/game.h"

class CountPicker : public Component {
public:
	std::string change; // handlers, called whenever the count or the limit has changed

	void Start(int most);   // at 1
	void LowerTo(int most); // the count stays if it can; a higher limit changes nothing
	int Count() const;

	void Step(int by);
	void Slid();

private:
	void SetRange(int most, int count);
	void ShowCount() const;

	int m_Most = 0;
	bool m_IsSetting = false; // a limit that pushes the slider's value is no move of the player's
};
