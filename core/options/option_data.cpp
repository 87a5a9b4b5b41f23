#include "core/records/option_data.h"

#include <cmath>

#include "core/texts/texts.h"
#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/data/format.h"
#include "engine/draw/camera.h"
#include "engine/draw/device.h"
#include "engine/draw/environment.h"
#include "engine/platform/platform.h"
#include "engine/sound/mixer.h"

namespace {

constexpr float kSilence = -80;
constexpr float kMusicTop = -5; // full music lies a little below everything else

int DefaultFrame() { return GetPlatform() == Platform::Apple ? 60 : 30; }

int DefaultResolution()
{
	const Screen &screen = GetScreen();
	return screen.height <= 3000 && screen.width <= 3000 ? 720 : 900;
}

// Says in the log which volume it was.
void SetVolume(const std::string &step, const char *parameter, float decibels)
{
	Log(step);
	if(Ref<Mixer> mixer = Mixer::Find("Audio/InGame/Mixer/InGame"))
		mixer->SetParameter(parameter, decibels);
}

// The length of the screen's shorter side. Phones of one maker have finer screens and take the next step.
int ShortSide(int resolution)
{
	if(resolution <= 0)
		resolution = DefaultResolution();
	if(GetPlatform() == Platform::Apple)
		return resolution == 720 ? 900 : resolution == 900 ? 1080 : resolution;
	return resolution;
}

} // namespace

OptionData::OptionData(bool)
    : m_Language(DefaultLanguage()), NightNoti(true), ProductionNoti(true), RepairNoti(true), MaxResourceNoti(true),
      ExpeditionNoti(true), MasterVolume(100), MusicVolume(100), BattleSFXVolume(100), UISFXVolume(100), GraphicQuality(1),
      Frame(DefaultFrame()), Resolution(DefaultResolution()), m_isEquipChangePopup(true), isProducePresentation(true),
      isAutoSupply(true)
{}

float OptionData::VolumeValue(float Value) { return 20 * std::log10(std::clamp(Value * 0.01f, 0.0001f, 1.f)); }

void OptionData::VolumeRefresh() const
{
	VolumeRefreshMaster();
	VolumeRefreshBGM();
	VolumeRefreshSFX();
	VolumeRefreshUI();
}

void OptionData::VolumeRefreshMaster() const { SetVolume("VolumeRefreshMaster", "Master_Vol", VolumeValue(float(MasterVolume))); }

void OptionData::VolumeRefreshBGM() const
{
	float decibels = Lerp(kMusicTop, kSilence, Clamp01(VolumeValue(float(MusicVolume)) / kSilence));
	SetVolume("VolumeRefreshBGM BGM : " + Format(decibels), "BGM_Vol", decibels);
}

void OptionData::VolumeRefreshSFX() const { SetVolume("VolumeRefreshSFX", "SFX_Vol", VolumeValue(float(BattleSFXVolume))); }
void OptionData::VolumeRefreshUI() const { SetVolume("VolumeRefreshUI", "UI_Vol", VolumeValue(float(UISFXVolume))); }
void OptionData::VolumeRefreshSFX_Mute() const { SetVolume("VolumeRefreshSFX_Mute", "SFX_Vol", kSilence); }

// A stored record may lack fields and then reads 0: a screen without height or a game without
// frames is never applied, the default takes its place.
void OptionData::GraphicRefresh() const
{
	DrawQuality &quality = GetDrawQuality();
	quality.level = GraphicQuality + (GetPlatform() == Platform::Apple ? 3 : 0);
	quality.targetFrameRate = Frame > 0 ? Frame : DefaultFrame();

	const Screen screen = GetScreen();
	const int target = ShortSide(Resolution);
	if(screen.height < screen.width)
		SetScreenSize(RoundToInt(float(target) * float(screen.width) / float(screen.height)), target);
	else
		SetScreenSize(target, RoundToInt(float(target) * float(screen.height) / float(screen.width)));

	if(World::Exists())
		for(const Handle<Camera> &camera : World::Get().FindComponents<Camera>(true))
			camera->postProcessing = PostProcessing;
}
