// An account from an older version is converted once, after the player has seen what changes
// and what the old one is worth.

#include "backend/game_client.h"
#include "backend/notice.h"
#include "backend/scenes/opening/manager_ui_opening.h"
#include "core/helpers/static_function.h"
#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "engine/data/format.h"
#include "engine/ui/scroll.h"

namespace {

// The order of the values matters: opening an entry takes the larger of its state and Opened, so 0
// becomes 1 and 2 stays 2.
enum Item { NotOpened, Opened, Ticked };

void ShowWorth(const Obj &cell, int row)
{
	// A negative row is turned away before the cast below, which would make a huge index of it.
	if(row < 0)
		return;
	const MaterialData &item = *Client().MaterialList[size_t(row)];
	// The lookup may come back empty. The cell then gets a blank sprite name, and the item's index
	// serves as the key of its name.
	const auto &status = FindIndex(Client().MaterialStatusList, item.Index);
	cell->Find<Image>("Image_Icon")->SetSprite(FindSprite("ui_material", status ? status->ImageResource : ""));
	cell->Find<Text>("Text_Name")->SetText(LocalizationText(status ? status->Name : item.Index));
	cell->Find<Text>("Text_Count")->SetText(Format(item.Count, "n0"));
}

} // namespace

// _SignIn awaits this, so its loop stands still while the panel is open. The panel is redrawn each
// frame from the two states that the buttons change, until the accept handler sets
// m_Conversion_Accept.
Routine Manager_UI_Opening::VersionChangeSetting()
{
	m_Conversion_ChangeGroup->GetObject().SetActive(true);
	ShowPanel(*m_Conversion_ChangeGroup, true);
	while(!m_Conversion_Accept) {
		auto frame = [&](const char *path, int state) {
			GetObject().Find<Image>(path)->SetColor(StaticFunction::GetColor(state == NotOpened ? "Gray" : "White"));
		};
		frame("Conversion/Image_Popup/Image_Change/Image_Check/Image_Frame", m_Conversion_Change);
		frame("Conversion/Image_Popup/Image_Conversion/Image_Check/Image_Frame", m_Conversion_Compensation);
		// Each comparison adds 0 or 1. With one entry ticked and the other merely opened the sum
		// is 1, and the button that accepts stays hidden; only 2 swaps the buttons.
		const int ticked = (m_Conversion_Change == Ticked) + (m_Conversion_Compensation == Ticked);
		m_Conversion_Count->SetText(LocalizationText("Start_Conversion_Description", ticked));
		m_Conversion_AcceptButton->SetActive(ticked == 2);
		m_Conversion_InacceptButton->SetActive(ticked != 2);
		co_await NextFrame();
	}
	Client().SetCloudScript("AccountConversion", "", true);
	co_await Until(
	        [] { return Client().CurFunctionStatusCheck("AccountConversion") == Manager_Playfab::FunctionStatus::Success; });
	// Cleared only after the call has succeeded: _SignIn opens this panel whenever it finds both
	// m_ConversionStay and m_ConversionStart set.
	Client().m_ConversionStay = false;
	m_Conversion_ChangeGroup->GetObject().SetActive(false);
}

// An item that was ticked keeps its tick when it is opened again.
void Manager_UI_Opening::VersionChange_Info_Conversion_Change()
{
	m_Conversion_Notice->OpenInfo();
	m_Conversion_Change = std::max<int>(m_Conversion_Change, Opened);
}

// The same button opens and closes the list. Closing returns early and leaves the state alone;
// opening fills the rows afresh and raises the state to Opened at least.
void Manager_UI_Opening::VersionChange_Info_Conversion_Compensation()
{
	Object &list = *m_Conversion_ChangeListGroup;
	if(list.IsActiveSelf())
		return list.SetActive(false);
	auto line = [&](const char *path, const char *key, const std::string &value) {
		list.Find<Text>(path)->SetText(LocalizationText(key) + ": " + value);
	};
	line("Image_Popup/Text_Name", "Start_Conversion_Check_Compensation_Nickname", Client().m_PlayerName);
	line("Image_Popup/Text_UID", "Start_Conversion_Check_Compensation_UID", Client().m_PlayfabID);
	list.SetActive(true);
	Handle<RecyclingList> rows = list.Find<RecyclingList>("Image_Popup/ScrollView");
	rows->SetFiller(&ShowWorth);
	rows->ClearCells();
	rows->SetCount(int(Client().MaterialList.size()));
	rows->Refill();
	m_Conversion_Compensation = std::max<int>(m_Conversion_Compensation, Opened);
}

static void Tick(int &state, const Obj &target)
{
	// A tick is refused until the entry has been opened. From then on the state swaps between 1
	// and 2 and never falls back to 0.
	if(state == NotOpened)
		return;
	state = state == Ticked ? Opened : Ticked;
	target->Find("Image")->SetActive(state == Ticked);
}

void Manager_UI_Opening::VersionChange_Check_Conkversion_Change(Obj target) { Tick(m_Conversion_Change, target); }
void Manager_UI_Opening::VersionChange_Check_Conversion_Compensation(Obj target) { Tick(m_Conversion_Compensation, target); }
