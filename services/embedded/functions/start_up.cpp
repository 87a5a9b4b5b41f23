// What the game calls while the player signs in.

#include "rules/resources.h"
#include "services/embedded/cloud_function.h"
#include "services/embedded/title_content.h"

namespace {

struct MailParameter {
	std::string Mail;
};

} // namespace

RECORD(MailParameter, Mail)

namespace {

// A player who has no name yet sees the opening film.
const CloudFunction versionCheck("AppVersionCheck", [](CloudCall &call) {
	if(call.Records().m_PlayerName.empty())
		call.Answer.Description = "NeedViewOpening";
});

const CloudFunction platformSetting("PlatformSetting", [](CloudCall &call) {
	if(call.Account.IsSetUp())
		call.Records().m_AccountInfo.Mail = call.Read<MailParameter>().Mail;
});

void SetUp(CloudCall &call)
{
	const SampleAccount first = ReadSample("new");
	call.Account.SetUp(first.Records);
	call.Records().m_PlayerIcon = first.Icon;
	call.Records().m_AccountInfo.JoinDate = call.Now;
	call.Records().BuildingData.NavalCommandData.ResourceChargeTime = call.Now;
}

// Called at every sign-in until the player has a name, which may be days after the first.
const CloudFunction accountSetting("AccountSetting", [](CloudCall &call) {
	if(!call.Account.IsSetUp())
		SetUp(call);
	call.Records().m_AccountInfo.Mail = call.Read<MailParameter>().Mail;
	call.SendAll();
});

// What an older account is worth, shown before the player agrees to the change.
constexpr const char *kCompensation = "ConversionResult";

const CloudFunction conversionResult(kCompensation,
                                     [](CloudCall &call) { call.Bare = call.Account.Stored.Get(kCompensation, "[]"); });

const CloudFunction accountConversion("AccountConversion", [](CloudCall &call) {
	if(!call.Account.IsSetUp()) {
		SetUp(call);
		for(const Ref<MaterialData> &item : FromJson<Records<MaterialData>>(call.Account.Stored.Get(kCompensation, "[]")))
			if(item && item->Count > 0)
				ResourceStack(item->Index).Count += item->Count;
	}
	call.SendAll();
});

} // namespace
