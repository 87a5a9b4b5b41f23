#pragma once
// The short tutorials that explain a screen when the player first comes to it. Screens ask for theirs each
// time; whoever plays tutorials announces how one is started.

#include <string>

bool HasSeenTutorial(const std::string &index);
// Nothing happens for one that was seen, or while the lobby starts no tutorials.
void OfferTutorial(const std::string &index);

class TutorialStarter {
public:
	explicit TutorialStarter(void (*start)(const std::string &index));
};
