#pragma once
// A short flash with flying stars over whatever has just grown or been gained (content/ui/gain_effect.xml).

#include "core/game.h"

class GainEffect : public Component {
public:
	void Play();                                                   // from its beginning
	void OnEnabled() override { Find("Burst")->SetActive(false); } // one that was cut short

private:
	Routine Burst();
	RoutineHandle m_Burst;
};
