#pragma once
// Plays the opening film and tells when it is over. It runs on real time, so that the title
// screen can wait for it whatever the game's clock does.

#include "core/game.h"
#include "engine/motion/timeline.h"

class OpeningDirector : public Component {
public:
	Handle<Timeline> playableDirector;
	Obj director;       // the first child: the film's whole stage
	float playTime = 0; // how long the film counts as running
	double endTime = 0;

	void OpeningPlay();
	void OpeningSkip();
	bool IsPlayComplete() const;

	void OnCreated() override;
};
