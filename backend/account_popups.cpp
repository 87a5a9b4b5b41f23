// Two popups that belong to no scene: a new account level, and what the ships of a fleet do together.

#include "backend/manager_playfab.h"
#include "core/helpers/static_function.h"
#include "core/kit/elements.h"
#include "core/kit/on_tap.h"
#include "core/kit/tween_ui.h"
#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "engine/data/format.h"
#include "engine/ui/controls.h"
#include "lobby/frame/manager_ui.h"
#include "rules/account.h"
#include "rules/naval_command.h"
#include "specs/calculate_ship.h"
#include "specs/ship_spec.h"
#include "story/first_visit.h"

namespace {

// The rows are named "00" to "10". SynergySetting hides those past the end of SynergyStatusList,
// and a twelfth synergy would get no row.
constexpr int kSynergyRows = 11;
constexpr int kTierSteps[] = {2, 4, 6}; // ships that share a synergy

std::string EmblemImage(std::string_view index, const char *otherwise)
{
	// Gives the name of an image; an index that the table lacks falls back to the image the caller
	// passes.
	const auto &emblem = FindIndex(Tables().PlayerEmblemStatusList, index);
	return emblem ? emblem->EmblemIndex : otherwise;
}

} // namespace

// In the lobby it is a window like any other; elsewhere it closes by itself.
void Manager_Playfab::OpenPopup(Obj popup, const std::string &window)
{
	Handle<Manager_UI> lobby = Manager_UI::Instance();
	// The background and the close button do the same. In the lobby both go through BackButton, as
	// the popup is opened there as one of its windows; elsewhere they start ClosePopup.
	for(const char *name : {"Image_BG", "Image_Popup/Image_Close"})
		if(lobby)
			OnTap(popup, name, {lobby, [lobby] { lobby->BackButton(); }});
		else
			OnTap(popup, name, {this, [this, popup] { StartRoutine(ClosePopup(popup)); }});
	if(lobby)
		return lobby->OpenPopup(window, popup);
	popup->SetActive(true);
	Tween().SetTweenAlpha(popup->Get<CanvasGroup>(), true, 0, 1, 0, 0.15f);
}

Routine Manager_Playfab::ClosePopup(Obj popup)
{
	Tween().SetTweenAlpha(popup->Get<CanvasGroup>(), true, 1, 0, 0, 0.15f);
	// Waits as long as the fade takes. If the popup were switched off sooner, it would vanish at
	// once instead of fading.
	co_await RealSeconds(0.15);
	popup->SetActive(false);
}

void Manager_Playfab::ShowLevelUp(int levelBefore, int diamonds)
{
	// A scene without this popup shows nothing and plays no sound.
	Obj popup = GetObject().TryFind("UI/Popup_AccountLevelUp");
	if(!popup)
		return;
	PlaySound("SFX_LevelUp");
	Object &panel = *popup->Find("Image_Popup");
	const PlayerIcon worn(m_PlayerIcon);
	const std::string frame = EmblemImage(worn.Frame, "Emblem_Frame_00_Bronze");
	const std::string icon = EmblemImage(worn.Emblem, "Emblem_Category_Fleet_00_Junior");
	panel.Find<Image>("Group_Player/Image_Frame")->SetSprite(FindSprite("ui_player", frame));
	panel.Find<Image>("Group_Player/Image_PlayerIcon")->SetSprite(FindSprite("ui_player", icon));
	panel.Find<Text>("Group_Player/Text_CurLevel")->SetText("Lv." + std::to_string(levelBefore));
	panel.Find<Text>("Group_Player/Text_NextLevel")->SetText("Lv." + std::to_string(PlayerData.Level));
	panel.Find<Text>("Group_Player/Text_Name")->SetText(m_PlayerName);
	// Progress within the new level: 150 of a required 600 fills a quarter of the bar. PlayerData
	// must therefore hold the new level already when this runs.
	panel.Find<Image>("Group_Player/Image_FG")
	        ->SetFill(float(PlayerData.Experience) / float(StaticFunction::GetAccountRequireExp(PlayerData.Level)));
	panel.Find<Text>("Image_Diamond/Text")->SetText(Format(diamonds, "n0"));
	OpenPopup(popup, "AccountLevelUp");
}

// Of a fleet, or of one synergy alone when the fleet is -1.
void Manager_Playfab::SynergySetting(int Fleet, const std::string &SynergyIndex)
{
	Obj popup = GetObject().Find("UI/Popup_SynergyStatus");
	Object &panel = *popup->Find("Image_Popup");
	panel.Find<Text>("Image_TopBG/Text")->SetText(LocalizationText("UI_Menu_Port_01_01_Synergy"));
	panel.Find<Text>("Text_Description")->SetText(LocalizationText("UI_Menu_Port_01_01_Synergy_Description"));
	for(int tier = 0; tier < 3; tier++)
		panel.Find<Text>("Image_TopBG/" + Format(tier, "00"))
		        ->SetText(LocalizationText("UI_Menu_Port_01_01_Synergy_Number", kTierSteps[tier]));

	// One entry for each matching ship, so a synergy that three ships share stands here three
	// times. CountSynergy counts these entries, which is why the list must be complete before the
	// rows are drawn.
	SynergyList.clear();
	if(Fleet == -1)
		SynergyList.push_back(SynergyIndex);
	else
		for(const std::string &id : FleetDataList.at(size_t(Fleet))->ShipList)
			for(const Ref<O_CalculateShip> &ship : CalculateShipList)
				if(id.size() > 1 && ship->m_PossessionShip->InstanceId == id)
					SynergyList.push_back(ship->m_ShipSpecStatus->SynergyIndex);

	// The old mark is removed and the selection forgotten, because SynergyRefresh returns early
	// for a row that is selected already. Without this, opening the popup for another fleet on the
	// same row would keep the old fleet's details.
	if(RT_Synergy_Select)
		RT_Synergy_Select->Find("Image_isSelect")->SetActive(false);
	RT_Synergy_Select = nullptr;
	// In a fleet a synergy lights up from two ships on, the first step. A synergy shown alone has
	// just one entry in the list, so one is enough.
	const int needed = Fleet == -1 ? 1 : kTierSteps[0];
	for(int i = 0; i < kSynergyRows; i++) {
		Obj row = panel.Find("Group_Synergy/" + Format(i, "00"));
		row->SetActive(i < int(SynergyStatusList.size()));
		if(!row->IsActiveSelf())
			continue;
		const SynergyStatus &synergy = *SynergyStatusList[size_t(i)];
		const bool active = CountSynergy(synergy.Index) >= needed;
		row->Get<Image>()->SetSprite(FindSprite("ui_synergy", synergy.Resource));
		row->Get<Image>()->SetColor(StaticFunction::GetColor("White", active ? 1 : 0.25f));
		OnTap(row, "", {this, [this, row] { SynergyRefresh(row); }});
		// Selects the row the caller named, which also fills in the details. This needs
		// SynergyList complete and the row active.
		if(synergy.Index == SynergyIndex)
			SynergyRefresh(row);
	}
	PlaySound("Button_Normal");
	// A popup that is open already only gets new contents; it is neither opened again nor followed
	// by the tutorial.
	if(popup->IsActiveSelf())
		return;
	OpenPopup(popup, "SynergyPopup");
	if(Manager_UI::Instance())
		FirstVisit::Tutorial("Tutorial_111");
}

int Manager_Playfab::CountSynergy(const std::string &index) const
{
	return int(std::count(SynergyList.begin(), SynergyList.end(), index));
}

void Manager_Playfab::SynergyRefresh(Obj Target)
{
	PlaySound("Button_Normal");
	if(Target == RT_Synergy_Select)
		return;
	// Exactly one row carries the mark, so the old one loses it before the new one is stored.
	if(RT_Synergy_Select)
		RT_Synergy_Select->Find("Image_isSelect")->SetActive(false);
	RT_Synergy_Select = Target;
	Target->Find("Image_isSelect")->SetActive(true);

	Object &panel = *GetObject().Find("UI/Popup_SynergyStatus/Image_Popup");
	// The row's name is its place in the list: "07" gives 7. Renaming the rows would break this
	// lookup.
	const SynergyStatus &synergy = *SynergyStatusList[size_t(std::atoi(Target->GetName().c_str()))];
	const int count = CountSynergy(synergy.Index);
	for(int tier = 0; tier < 3; tier++) {
		// Only the highest step reached turns white. Five ships reach step 4 but not 6, so tier 1
		// alone is white. For the last tier the test stops at tier == 2, which keeps it from
		// reading past the end of kTierSteps.
		const bool reached = count >= kTierSteps[tier] && (tier == 2 || count < kTierSteps[tier + 1]);
		panel.Find<Text>("Image_TopBG/" + Format(tier, "00"))->SetColor(StaticFunction::GetColor(reached ? "White" : "Gray"));
	}
	panel.Find<Image>("Group_Infomation/Image_Icon")->SetSprite(FindSprite("ui_synergy", synergy.Resource));
	panel.Find<Text>("Group_Infomation/Text_Name")->SetText(LocalizationText(synergy.NameIndex));
	// A synergy may have fewer than three values; those it lacks add no number. "Per" anywhere in
	// Cal marks percentages.
	auto value = [&](size_t i) {
		return (i < synergy.Value.size() ? Format(synergy.Value[i]) : "") +
		       (synergy.Cal.find("Per") != std::string::npos ? "%" : "");
	};
	panel.Find<Text>("Group_Infomation/Text_Description")
	        ->SetText(LocalizationText(synergy.DescriptionIndex, value(0), value(1), value(2)));
}
