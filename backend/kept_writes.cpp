#include "backend/kept_writes.h"

#include <map>

#include "backend/agreement.h"
#include "backend/manager_playfab.h"
#include "backend/queued_function.h"
#include "services/cloud_answer.h"

namespace {

std::map<std::string, Records<QueuedFunction>> s_Kept; // by account
const engine::System endOfRun(
        engine::Phase::Input, 0, [] {}, nullptr, [] { s_Kept.clear(); });

} // namespace

void DropArrivedBatches(const std::string &account, const DataMap &signIn)
{
	const int arrived = std::atoi(signIn.Get(kLastBatchKey, "0").c_str());
	Records<QueuedFunction> &kept = s_Kept[account];
	std::erase_if(kept, [&](const auto &batch) { return batch->Attempts > 0 && batch->Number <= arrived; });
	for(const Ref<QueuedFunction> &batch : kept)
		batch->Attempts = 0; // its number means nothing in the new sign-in
}

// After a sign-in on another device the account has gone on without them.
void Manager_Playfab::KeepUnsentWrites()
{
	if(m_PlayfabID.empty() || m_ErrorCode == int(AnswerCode::DuplicateSignIn))
		return;
	LastSendData();
	for(const Ref<QueuedFunction> &call : FunctionStack)
		if(!call->Writes.empty())
			s_Kept[m_PlayfabID].push_back(call);
}

// Before the records are read: `stored` becomes what they are afterwards.
Routine Manager_Playfab::SendKeptWrites(Ref<DataMap> stored)
{
	const Records<QueuedFunction> kept = std::exchange(s_Kept[m_PlayfabID], {});
	if(kept.empty())
		co_return;
	for(const Ref<QueuedFunction> &batch : kept) {
		SetCloudScript("ServerCall");
		FunctionStack.back()->Writes = batch->Writes;
		FunctionStack.back()->IsKept = true;
	}
	co_await While([this] { return HasUnsentWrites(); });
	for(stored->Clear(); stored->empty(); co_await NetworkStatusDelay())
		BackEnd().GetReadOnlyData(KeysOfAllRecords(),
		                          {[stored](const DataMap &data) { *stored = data; }, [](const ServiceError &) {}});
	m_PlayerIcon = stored->Get(kIconKey);
}
