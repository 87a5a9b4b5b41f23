#include "core/records/option_data.h"

#include "core/texts/texts.h"
#include "engine/draw/device.h"
#include "engine/platform/platform.h"

namespace {

// On the finest screens and on middling ones a little more detail still pays.
int DefaultResolution()
{
	constexpr int kWide = 3000, kFiner = 900, kPlain = 720;
	return GetScreen().height > kWide || GetScreen().width > kWide ? kFiner : kPlain;
}

} // namespace

OptionData::OptionData(bool)
    : m_Language(DefaultLanguage()), NightNoti(true), ProductionNoti(true), RepairNoti(true), MaxResourceNoti(true),
      ExpeditionNoti(true), MasterVolume(100), MusicVolume(100), BattleSFXVolume(100), UISFXVolume(100), GraphicQuality(1),
      Frame(GetPlatform() == Platform::Apple ? 60 : 30), Resolution(DefaultResolution()), m_isEquipChangePopup(true),
      isProducePresentation(true), isAutoSupply(true)
{}
