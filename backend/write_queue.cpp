// The player's changes on their way to the back end. They wait in SendDataList and leave
// together as one "ServerCall". A batch stays in the queue of cloud functions until it was
// answered, so nothing is lost on the way; the back end applies it once.

#include "backend/manager_ad.h"
#include "backend/manager_playfab.h"
#include "engine/data/json.h"
#include "lobby/frame/manager_ui.h"
#include "services/player_data.h"

namespace {

constexpr float kBatchSeconds = 10;
constexpr size_t kFullBatch = 10;
constexpr double kFlushSeconds = 5; // how long a sign-out waits for the last answers

struct BatchParameter {
	Records<SendData> Data;
};

} // namespace

RECORD(BatchParameter, Data)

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
	auto call = std::make_shared<QueuedFunction>();
	call->Name = "ServerCall";
	call->Writes = std::move(SendDataList);
	call->Parameter = ToJson(BatchParameter{call->Writes});
	call->Known = CopyRecords();
	SendDataList.clear();
	// One that the back end turned away before is tried again, ahead of this one.
	for(const Ref<QueuedFunction> &earlier : FunctionStack)
		earlier->IsHeld = false;
	FunctionStack.push_back(std::move(call));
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
	return std::any_of(FunctionStack.begin(), FunctionStack.end(), [](const auto &call) { return call->Name == "ServerCall"; });
}

// Without waiting for its turn in a later frame: there may be none.
void Manager_Playfab::SendWritesNow()
{
	LastSendData();
	if(IsStopped())
		return;
	for(const Ref<QueuedFunction> &call : FunctionStack)
		if(call->Name == "ServerCall" && !call->IsSent)
			Request(call);
	BackEnd().Finish(kFlushSeconds);
}

// The last writes go before the credentials do; an unreachable back end is not waited for long.
Routine Manager_Playfab::FlushWrites()
{
	LastSendData();
	for(const Ref<QueuedFunction> &call : FunctionStack)
		call->IsHeld = false;
	const double end = World::Get().Clock.RealTime() + kFlushSeconds;
	co_await While([this, end] { return HasUnsentWrites() && !IsStopped() && World::Get().Clock.RealTime() < end; });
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
	if(m_LoginSequenceComplete)
		SendWritesNow();
}
