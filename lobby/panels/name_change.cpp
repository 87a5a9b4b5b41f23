// The player's other name. The popup closes once the back end has taken it.

#include "backend/manager_playfab.h"
#include "core/helpers/static_function.h"
#include "core/kit/elements.h"
#include "engine/data/format.h"
#include "engine/ui/controls.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/lobby.h"
#include "lobby/frame/prices.h"
#include "rules/player_name.h"

// Lets the player type a new name and sends it to the back end if the name rules allow it.
// Name_Start puts the present name in the field, Name_Typed keeps the length counter and its
// colour up to date, and Name_Confirm warns, closes or sends.
class NameChange : public Component {
public:
	void Name_Start();
	void Name_Typed();
	void Name_Confirm();

private:
	Obj Popup() const { return Find("Popup_NameChange"); }
	InputField &Field() const { return *Popup()->Find<InputField>("Image_Popup/InputField"); }
};

COMPONENT(NameChange)
HANDLERS(NameChange, Name_Start, Name_Typed, Name_Confirm)

namespace {

const BackRow s_Popup(87, "NameChange", {.closes = "Popup_NameChange", .topBar = false});

} // namespace

void NameChange::Name_Start()
{
	PlaySound();
	Lobby().OpenPopup("NameChange", Popup());
	Field().SetText(Player().m_PlayerName);
	// Called directly so that the counter fits the name just put in, whether or not SetText calls
	// the handler.
	Name_Typed();
}

void NameChange::Name_Typed()
{
	const std::string &name = Field().GetText();
	SetText(Popup(), "Image_Popup/Text_Capacity", OutOf(NameSize(name), kLongestName),
	        CheckName(name) == NameFault::None ? StaticFunction::White : StaticFunction::Red);
}

void NameChange::Name_Confirm()
{
	const std::string name = Field().GetText();
	if(const char *warning = WarningAbout(CheckName(name)))
		return Toast(warning);
	PlaySound();
	// An unchanged name needs no call to the back end, so the popup just closes.
	if(name == Player().m_PlayerName)
		Lobby().BackButton();
	else
		Manager_Playfab::Instance()->NameChanger(name);
}
