// The player's changes on their way to the back end. They wait in SendDataList and leave
// together as one "ServerCall". A batch stays in the queue of cloud functions until it was
// answered, so nothing is lost on the way; the back end applies it once. While there is no
// connection, one batch grows.

#include "backend/manager_ad.h"
#include "backend/manager_playfab.h"
#include "backend/queued_function.h"
#include "lobby/frame/manager_ui.h"
#include "services/player_data.h"

namespace {

constexpr float kBatchSeconds = 10;
constexpr size_t kFullBatch = 10;
constexpr double kFlushSeconds = 5; // how long a sign-out, or the end of the game, waits for the last writes
constexpr double kShortPatience = 0.1;

} // namespace

// The send loop, from the end of the load to the sign-out.
Routine Manager_Playfab::SendData()
{
	float timer = kBatchSeconds;
	for(;; co_await NextFrame()) {
		if(!isGamePause && !SendDataList.empty()) {
			timer -= World::Get().Clock.Delta();
			if(ImmediateSendData) {
				timer = -1;
				if(isImmediatePresentation && Manager_UI::Instance())
					Manager_UI::Instance()->BackGroundUseStart();
			}
			if(SendDataList.size() >= kFullBatch || timer <= 0) {
				LastSendData();
				timer = kBatchSeconds;
			}
		}
		isImmediatePresentation = true;
		ImmediateSendData = false;
	}
}

void Manager_Playfab::LastSendData()
{
	if(SendDataList.empty())
		return;
	const bool joins = !FunctionStack.empty() && !FunctionStack.back()->Writes.empty() && FunctionStack.back()->Attempts == 0;
	if(joins)
		TryHeldAgain();
	else
		SetCloudScript("ServerCall");
	QueuedFunction &batch = *FunctionStack.back();
	std::move(SendDataList.begin(), SendDataList.end(), std::back_inserter(batch.Writes));
	SendDataList.clear();
	batch.Known = CopyRecords();
}

bool Manager_Playfab::IsAwaitingAnswer(WriteKind kind, const WriteValues &same) const
{
	auto holdsOne = [&](const Records<::SendData> &writes) {
		return std::any_of(writes.begin(), writes.end(),
		                   [&](const auto &write) { return kind.Matches(*write) && HasValues(*write, same); });
	};
	return holdsOne(SendDataList) || std::any_of(FunctionStack.begin(), FunctionStack.end(),
	                                             [&](const auto &call) { return !call->IsAnswered && holdsOne(call->Writes); });
}

Ref<PlayerRecords> Manager_Playfab::CopyRecords() const
{
	auto copy = std::make_shared<PlayerRecords>();
	for(const StoredRecord &record : StoredRecords())
		MergeRecord(record, *copy, nullptr, *this);
	return copy;
}

bool Manager_Playfab::HasUnsentWrites() const
{
	return std::any_of(FunctionStack.begin(), FunctionStack.end(), [](const auto &call) { return !call->Writes.empty(); });
}

// Without waiting for its turn in a later frame: there may be none. What was asked for before
// the writes goes before them.
void Manager_Playfab::SendWritesNow()
{
	LastSendData();
	if(!HasUnsentWrites() || IsStopped() || !NetworkStatusCheck())
		return;
	for(const Ref<QueuedFunction> &call : FunctionStack)
		if(!call->IsSent)
			Request(call);
	BackEnd().Finish(kFlushSeconds);
}

// The last writes go before the credentials do, also those that the player adds meanwhile. An
// unreachable back end is not waited for long.
Routine Manager_Playfab::FlushWrites()
{
	const double end = World::Get().Clock.RealTime() + kFlushSeconds;
	for(; !IsStopped() && World::Get().Clock.RealTime() < end; co_await NextFrame()) {
		LastSendData();
		if(!HasUnsentWrites())
			co_return;
		TryHeldAgain();
		BackEnd().SetPatience(kShortPatience); // a later frame asks again
	}
	const bool isHopeless = !FunctionStack.empty() && FunctionStack.front()->MetStorageFault;
	if(!isHopeless)
		SendWritesNow(); // those that still wait for an answer to others
}

void Manager_Playfab::OnApplicationPause(bool paused)
{
	isGamePause = paused;
	if(!paused)
		PlayTimeStart = float(World::Get().Clock.RealTime());
	else if(m_LoginSequenceComplete && !(Manager_Ad::Instance() && Manager_Ad::Instance()->isAds))
		SendWritesNow();
}

void Manager_Playfab::OnApplicationQuit()
{
	if(!m_LoginSequenceComplete)
		return;
	// No frame comes that could hear of a refusal. So what was sent is sent again (the back end knows what it has), and
	// a lock is waited out.
	for(const Ref<QueuedFunction> &call : FunctionStack)
		call->IsSent &= call->Writes.empty();
	BackEnd().SetPatience(kFlushSeconds);
	SendWritesNow();
}
