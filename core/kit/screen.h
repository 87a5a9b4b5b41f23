#pragma once
// What the interface knows of the screen it is shown on.

#include "core/game.h"
#include "engine/ui/layout_rect.h"
#include "engine/ui/text.h"

// Measures the frame rate all the time and, while the screen log is on, tells about the screen in one line.
class UI_ScreenStatus : public Component {
public:
	bool m_CheckFPS = true;
	bool m_CheckSize = false;
	bool m_CheckResolution = false;
	bool m_CheckSafeArea = false;
	bool m_CheckDPI = false;
	bool m_ViewScreenLog = false; // set by the loading screen

	void Init();
	int GetFPS() const { return m_CurrentFps; }
	void FPS(); // one step

	int m_CurrentFps = 0;

private:
	Routine Watch();
	int m_FpsAccumulator = 0;
	double m_FpsNextPeriod = 0; // real time; 0 before the first step
};

// Keeps a canvas's children clear of notches and rounded corners; backgrounds keep the whole screen.
class UI_ScreenSafeArea : public Component {
public:
	std::vector<std::string> TargetName; // paths; none: all direct children
	std::vector<std::string> IgnoreName;

	void OnStep() override;

private:
	bool IsIgnored(const Object &child) const;
	Vec4 LastSafeArea{0};
	Vec2 m_LastScreen{0};
};
