// From an accepted sign-in to a complete game: the tables, the kind of account it is, the
// player's records and the start-up calls. Ends by setting m_LoginSequenceComplete, for which
// the whole game waits.

#include "backend/answer_views.h"
#include "backend/kept_writes.h"
#include "backend/manager_playfab.h"
#include "backend/storage_faults.h"
#include "core/texts/texts.h"
#include "engine/data/json.h"
#include "lobby/frame/manager_ui.h"
#include "services/player_data.h"
#include "specs/load_tables.h"

namespace {

constexpr const char *kFirstIcon = "Frame_00/Emblem_0100";

struct MailParameter {
	std::string Mail;
};

} // namespace

RECORD(MailParameter, Mail)

void Manager_Playfab::PlayfabSignInSuccess(const LoginResult &result)
{
	if(m_LocalLogin.find("Confirm") == std::string::npos)
		m_LocalLogin += "_Confirm";
	StartRoutine(_PostLogin(result));
}

Routine Manager_Playfab::_PostLogin(LoginResult result)
{
	LogStep(std::string("Login Success => ") + (PlayFabStatusCheck() ? "True" : "False"));
	TellSignIn(result);
	TakeAccount(result);
	DropArrivedBatches(m_PlayfabID, result.ReadOnlyData);
	SetProfileLanguage(result.Entity);
	CallChange(false);
	LoadTexts(*result.TitleData, *this);
	co_await TellOfMendedAccounts(result.ReadOnlyData);

	if(!Manager_UI::Instance()) {
		SetCloudScript("AppVersionCheck", "", true);
		co_await WaitFor("AppVersionCheck");
		LogStep("AppVersion Check");
	}
	const std::string mail = ToJson(MailParameter{m_SignMail});
	SetCloudScript("PlatformSetting", mail, true);
	co_await WaitFor("PlatformSetting");
	LogStep("PlatformSetting Check");

	GetCatalog();
	co_await Until([this] { return GetCatalogCheck; });
	LogStep("GetCatalogCheck : True");
	LoadGameTables(*result.TitleData, *this);
	m_TitleDataComplete = true;
	Firebase_SetUserId(m_PlayfabID);
	const auto stored = std::make_shared<DataMap>(std::move(result.ReadOnlyData));
	co_await SendKeptWrites(stored);

	// An account without the port's buildings is from an older version, unless it is new.
	if(m_PlayerSettingComplete && !stored->Contains("BuildingData")) {
		m_ConversionStart = true;
		StartRoutine(AskForConversion());
		co_await While([this] { return m_ConversionStay; });
		m_PlayerIcon = kFirstIcon;
	} else {
		m_ConversionStay = false;
		m_LoginSequenceComplete = false;
		if(m_PlayerSettingComplete) {
			ReadRecords(*stored);
			m_AccountInfo.Mail = m_SignMail; // as the back end was told after it had sent these
			CallFunction.clear();
		} else {
			SetCloudScript("AccountSetting", mail, true);
			co_await WaitFor("AccountSetting");
			m_LoginProgressRefresh = true;
			Firebase_CustomEvent("CreateAccount");
		}
	}

	RecordsReadStep::Run();
	SetCloudScript("LimitCheck", "", true);
	co_await WaitFor("LimitCheck");
	LogStep("LimitCheck Complete");
	PlayTimeStart = float(World::Get().Clock.RealTime());
	StopRoutine(m_SendLoop);
	m_SendLoop = StartRoutine(SendData());
	StopRoutine(m_RechargeLoop);
	m_RechargeLoop = StartRoutine(ResourceRechargeCalculator());
	StartRoutine(HealRecords());
	m_LoginSequenceComplete = true;
}

Routine Manager_Playfab::WaitFor(std::string function)
{
	co_await Until([&] { return CurFunctionStatusCheck(function) == FunctionStatus::Success; });
}

void Manager_Playfab::TakeAccount(const LoginResult &result)
{
	isGoogleLinked = result.GoogleLinked;
	isFacebookLinked = result.FacebookLinked;
	m_PlayfabID = result.PlayerId;
	m_PlayerName = result.HasProfile ? result.DisplayName : "";
	m_PlayerIcon = result.AvatarUrl.empty() ? kFirstIcon : result.AvatarUrl;
	m_PlayerSettingComplete = !m_PlayerName.empty();
}

// Messages from the back end come in this language. Nobody waits for it.
void Manager_Playfab::SetProfileLanguage(const EntityKey &entity)
{
	auto ignore = [](const ServiceError &) {};
	BackEnd().GetProfile(entity, {[=](const EntityProfile &profile) {
		                              if(profile.Language.empty())
			                              BackEnd().SetProfileLanguage(entity, DefaultLanguage() == "Kor" ? "ko" : "en",
			                                                           profile.Version, {[](const Done &) {}, ignore});
	                              },
	                              ignore});
}

// What the old account is worth. The answer is a bare list, so it doesn't go through the queue.
Routine Manager_Playfab::AskForConversion()
{
	co_await NetworkStatusDelay();
	Handle<Manager_Playfab> self = this;
	auto askAgain = [self](const ServiceError &) {
		if(self)
			self->StartRoutine(self->AskForConversion());
	};
	auto take = [self, askAgain](const CloudScriptResult &result) {
		if(!self || self->m_OptionDataComplete)
			return; // too late: the account is converted
		try {
			self->MaterialList = FromJson<Records<MaterialData>>(result.FunctionResult, "ConversionResult");
		} catch(const DataError &error) {
			return askAgain({0, 200, "UnreadableAnswer", error.what(), "ConversionResult"});
		}
		std::erase_if(self->MaterialList, [](const auto &item) { return !item || item->Count <= 0; });
	};
	BackEnd().ExecuteCloudScript("ConversionResult", "{}", {take, askAgain});
}
