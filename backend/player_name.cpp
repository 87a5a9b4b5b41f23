// The player's consents and name.

#include "backend/manager_playfab.h"
#include "backend/queued_function.h"
#include "engine/data/json.h"
#include "lobby/frame/lobby.h"

namespace {

// The parameter of TermsSetting, filled from m_Terms; a consent that is not filled in counts as
// false.
struct TermsParameter {
	bool Value01 = false, Value02 = false, Value03 = false;
};

} // namespace

RECORD(TermsParameter, Value01, Value02, Value03)

void Manager_Playfab::TermsClear() { StartRoutine(_TermsClear()); }

Routine Manager_Playfab::_TermsClear()
{
	// The last argument is FailLoop, whose calls leave their end in FunctionEndList until the
	// caller has seen it.
	SetCloudScript("TermsSetting", ToJson(TermsParameter{m_Terms.Value01, m_Terms.Value02, m_Terms.Value03}), true);
	co_await WaitFor("TermsSetting");
	// The option follows the third consent only after the wait.
	OptionData.NightNoti = m_Terms.Value03;
}

void Manager_Playfab::GetFirstNameSetting(const std::string &name) { StartRoutine(_GetFirstNameSetting(name)); }

// Takes the name by value, because the caller's string may be gone when the routine resumes.
Routine Manager_Playfab::_GetFirstNameSetting(std::string name)
{
	co_await NextFrame();
	co_await While([this] { return ServerRun != 0; });
	co_await NetworkStatusDelay();
	// A sign-out can destroy this object before the answer comes. The handle then tests false,
	// where a captured this would dangle.
	Handle<Manager_Playfab> self = this;
	BackEnd().UpdateDisplayName(name, {[self, name](const Done &) {
		                                   if(!self)
			                                   return;
		                                   self->Firebase_CustomEvent("Nickname_Confirm");
		                                   self->AlarmPopup("Start_Warning_Nickname_Register");
		                                   // The name is kept here only once the back end has
		                                   // accepted it.
		                                   self->m_PlayerName = name;
	                                   },
	                                   [self](const ServiceError &error) {
		                                   if(self)
			                                   self->TellNameTaken(error);
	                                   }});
}

void Manager_Playfab::TellNameTaken(const ServiceError &error)
{
	// Serves the first name and later changes alike, and has a message for a taken name only.
	if(error.Code == kNameNotAvailable)
		AlarmPopup("Start_Warning_Nickname_Exist");
}

void Manager_Playfab::NameChanger(const std::string &Name) { StartRoutine(_NameChanger(Name)); }

// The back end decides first whether a change is allowed. Other calls may run before that one.
Routine Manager_Playfab::_NameChanger(std::string name)
{
	SetCloudScript("NameChangerComfirm");
	// Taken before the routine first waits, while the question is still the last in the queue.
	// Waiting for this very call, not for its name, keeps other calls from being mistaken for it.
	const Ref<QueuedFunction> question = FunctionStack.back();
	co_await While([&] { return std::find(FunctionStack.begin(), FunctionStack.end(), question) != FunctionStack.end(); });
	// Leaving the queue does not mean success, so the flag decides. It is cleared as it is read,
	// so that one yes does not serve twice.
	if(!std::exchange(isExecuteScriptSuccess, false))
		co_return;
	Handle<Manager_Playfab> self = this;
	BackEnd().UpdateDisplayName(name, {[self, name](const Done &) {
		                                   if(self)
			                                   self->NameChanged(name);
	                                   },
	                                   [self](const ServiceError &error) {
		                                   if(self)
			                                   self->TellNameTaken(error);
	                                   }});
}

void Manager_Playfab::NameChanged(const std::string &name)
{
	m_PlayerName = name;
	// The lobby may be gone by now; the name and the closing call do not depend on it.
	if(const Handle<Manager_UI> &lobby = Manager_UI::Instance()) {
		lobby->PlayerRefresh();
		// The player may have closed the window during the wait, and BackButton would then act on
		// something else.
		if(IsWindowOpen("NameChange"))
			lobby->BackButton();
	}
	SetCloudScript("NameChangeEnd");
}
