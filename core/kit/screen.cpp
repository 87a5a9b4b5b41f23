/*
 * Measures frames per second over half-second periods and writes them with other screen facts into
 * a text, and fits chosen elements to the safe area. UI_ScreenStatus is driven by a routine that
 * Init starts; UI_ScreenSafeArea looks at the screen in each step but acts just when its size or
 * safe area has changed.
 */
#include "core/kit/screen.h"

#include "engine/data/format.h"
#include "engine/draw/device.h"

COMPONENT(UI_ScreenStatus, m_CheckFPS, m_CheckSize, m_CheckResolution, m_CheckSafeArea, m_CheckDPI)
COMPONENT(UI_ScreenSafeArea, TargetName, IgnoreName)

namespace {

constexpr double kMeasurePeriod = 0.5;

std::string Pair(float a, float b, const char *between) { return Format(a, "0.#") + between + Format(b, "0.#"); }

} // namespace

// --- UI_ScreenStatus

void UI_ScreenStatus::Init() { StartRoutine(Watch()); }

Routine UI_ScreenStatus::Watch()
{
	for(;; co_await NextFrame())
		FPS();
}

void UI_ScreenStatus::FPS()
{
	double now = World::Get().Clock.RealTime();
	if(m_FpsNextPeriod == 0)
		m_FpsNextPeriod = now + kMeasurePeriod;
	// Frames are counted even while the log is off or there is no text, so GetFPS stays current.
	++m_FpsAccumulator;
	if(now > m_FpsNextPeriod) {
		// 31 frames in a half-second period give 62.
		m_CurrentFps = int(m_FpsAccumulator / kMeasurePeriod);
		m_FpsAccumulator = 0;
		m_FpsNextPeriod = now + kMeasurePeriod;
	}

	Handle<Text> text = Get<Text>();
	if(!text)
		return;
	text->SetEnabled(m_ViewScreenLog);
	if(!m_ViewScreenLog)
		return;
	const Screen &screen = GetScreen();
	const LayoutRect *parent = GetObject().GetParent() ? GetObject().GetParent()->Layout() : nullptr;
	std::string line;
	if(m_CheckFPS)
		line += "FPS : " + std::to_string(m_CurrentFps);
	if(m_CheckSize && parent)
		line += " - Size : (" + Pair(parent->GetWidth(), parent->GetHeight(), ", ") + ")";
	if(m_CheckResolution)
		line += " - Resolution : " + Pair(float(screen.width), float(screen.height), " x ");
	if(m_CheckSafeArea)
		line += " - SafeArea : (" + Pair(screen.safeArea.x, screen.safeArea.y, ", ") + ", " +
		        Pair(screen.safeArea.z, screen.safeArea.w, ", ") + ")";
	if(m_CheckDPI)
		line += " - DPI : " + Format(screen.dpi);
	text->SetText(line);
}

// --- UI_ScreenSafeArea

bool UI_ScreenSafeArea::IsIgnored(const Object &child) const
{
	return std::find(IgnoreName.begin(), IgnoreName.end(), child.GetName()) != IgnoreName.end();
}

void UI_ScreenSafeArea::OnStep()
{
	const Screen &screen = GetScreen();
	Vec2 size(screen.width, screen.height);
	// Both start at zero, so the first step with a real screen sets the anchors.
	if(screen.safeArea == LastSafeArea && size == m_LastScreen)
		return;
	LastSafeArea = screen.safeArea;
	m_LastScreen = size;

	// z and w are width and height. A safe area of (0, 60, 1000, 1900) on a 1000 x 2000 screen
	// gives min (0, 0.03) and max (1, 0.98).
	Vec2 min = Vec2(LastSafeArea) / size, max = min + Vec2(LastSafeArea.z, LastSafeArea.w) / size;
	std::vector<Obj> targets;
	for(const std::string &path : TargetName)
		targets.push_back(GetObject().Find(path));
	if(TargetName.empty())
		for(const Obj &child : GetObject().Children())
			if(child->GetName() != "Image_BG" && child->GetName() != "Image_EmergencyBG")
				targets.push_back(child);
	// Empty targets and those without a layout are passed over.
	for(const Obj &target : targets)
		if(target && target->Layout() && !IsIgnored(*target))
			target->Layout()->SetAnchors(min, max);
}
