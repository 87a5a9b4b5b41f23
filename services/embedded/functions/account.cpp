// Consents, the player's name, and the end of an account.

#include "services/embedded/cloud_function.h"

namespace {

constexpr const char *kTermsVersion = "1";

struct ConsentParameter {
	bool Value01 = false, Value02 = false, Value03 = false;
};
struct ProposeParameter {
	bool Propose = false;
};

} // namespace

RECORD(ConsentParameter, Value01, Value02, Value03)
RECORD(ProposeParameter, Propose)

namespace {

const CloudFunction termsSetting("TermsSetting", [](CloudCall &call) {
	auto consent = call.Read<ConsentParameter>();
	call.Records().m_Terms = {kTermsVersion, consent.Value01, consent.Value02, consent.Value03, call.Now};
	call.Records().OptionData.NightNoti = consent.Value03;
	call.Send("Terms");
});

// A name may be changed once there is one; nothing is paid for it.
const CloudFunction nameChange("NameChangerComfirm", [](CloudCall &call) {
	if(call.Records().m_PlayerName.empty()) {
		call.Answer.ErrorCode = 5;
		call.Answer.Description = "No name to change";
	}
});
const CloudFunction nameChanged("NameChangeEnd", [](CloudCall &) {});

const CloudFunction deleteAccount("DeleteAccountPropose", [](CloudCall &call) {
	call.Records().m_AccountInfo.SetDeletePropose(call.Read<ProposeParameter>().Propose, call.Now);
	call.Send("AccountInfo");
});

} // namespace
