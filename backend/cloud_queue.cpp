// Cloud functions run strictly one at a time, in the order in which they were asked for. Each
// call keeps its own state, so that neither a failed one nor a caller that stopped asking can
// hold the others up.

#include "backend/manager_playfab.h"
#include "backend/queued_function.h"
#include "engine/data/json.h"
#include "services/cloud_answer.h"

namespace {

struct BatchParameter {
	Records<SendData> Data;
};

// The members of both objects in one.
std::string Join(std::string object, const std::string &more)
{
	constexpr size_t kEmptyObject = 2;
	if(more.size() <= kEmptyObject)
		return object;
	object.back() = ',';
	return object.append(more, 1);
}

} // namespace

RECORD(BatchParameter, Data)

bool IsDayTurning(const Records<QueuedFunction> &queue)
{
	return std::ranges::count(queue, "LimitCheck", &QueuedFunction::Name) > 0 && !queue.front()->IsHeld;
}

void Manager_Playfab::SetCloudScript(const std::string &FunctionName, const std::string &FunctionParameter, bool FailLoop)
{
	if(FunctionName.empty())
		return;
	auto call = std::make_shared<QueuedFunction>();
	call->Name = FunctionName;
	call->Parameter = FunctionParameter;
	call->FailLoop = FailLoop;
	// What was done today must not be counted tomorrow: the writes go before the day turns.
	if(FunctionName == "LimitCheck" && m_LoginSequenceComplete) {
		LastSendData();
		call->Known = CopyRecords();
	}
	// An end that nobody asked for belongs to an earlier call.
	std::erase_if(FunctionEndList, [&](const auto &end) { return end.first == FunctionName; });
	TryHeldAgain();
	call->Number = ++m_CallsQueued;
	FunctionStack.push_back(std::move(call));
}

// What the back end turned away before, ahead of anything new.
void Manager_Playfab::TryHeldAgain()
{
	for(const Ref<QueuedFunction> &call : FunctionStack)
		call->IsHeld = false;
}

bool Manager_Playfab::ServerRunCheck()
{
	if(ServerRun == 0) {
		if(serverProgressing)
			serverProgressSkip = false;
		serverProgressing = false;
		return false;
	}
	serverProgressing = true;
	return ServerRun > 0 && !serverProgressSkip;
}

// After these codes the back end takes nothing more from this sign-in.
bool Manager_Playfab::IsStopped() const
{
	return m_ErrorCode >= int(AnswerCode::DuplicateSignIn) && m_ErrorCode <= int(AnswerCode::UnderMaintenance);
}

// Once a frame: starts the first call unless it is under way or held.
void Manager_Playfab::FunctionStackControl()
{
	if(FunctionStack.empty() || m_Executing || IsStopped() || ServerRunCheck())
		return;
	const QueuedFunction &call = *FunctionStack.front();
	if(!call.IsSent && !call.IsHeld)
		ExecuteCloudScript();
}

void Manager_Playfab::ExecuteCloudScript()
{
	CurFunctionName = FunctionStack.front()->Name;
	CurFunctionErrorStack = 0;
	m_Executing = StartRoutine(_ExecuteCloudScript(FunctionStack.front()));
}

Routine Manager_Playfab::_ExecuteCloudScript(Ref<QueuedFunction> call)
{
	const int attempts = call->Attempts;
	Count(*call);
	co_await NetworkStatusDelay();
	co_await NextFrame();
	co_await While([this] { return m_ErrorCode != 0 && !m_SigningOut; });
	// A pause may have sent the writes meanwhile, and their answer may be here already.
	if(call->Attempts == attempts)
		Request(call);
}

void Manager_Playfab::Count(QueuedFunction &call)
{
	if(std::exchange(call.IsCounted, true))
		return;
	CallChange(true);
	CurFunctionRunStack++;
}

// A batch that was answered or given up has left the queue, and nothing waits for it.
std::string Manager_Playfab::RequestOf(const QueuedFunction &call)
{
	CallParameter parameter{m_AppVersion, m_UUID, CurFunctionCallVersion};
	for(const Ref<QueuedFunction> &other : FunctionStack)
		if(!other->Writes.empty() && other->Number < call.Number)
			parameter.After = other->Number;
	if(call.Writes.empty())
		return Join(ToJson(parameter), call.Parameter);
	parameter.Batch = call.Number;
	return Join(ToJson(parameter), ToJson(BatchParameter{call.Writes}));
}

void Manager_Playfab::Request(const Ref<QueuedFunction> &call)
{
	Count(*call);
	call->IsSent = true;
	const int attempt = ++call->Attempts;
	// The answer to an earlier attempt, or one that comes twice, is nobody's any more.
	auto takes = [self = Handle<Manager_Playfab>(this), call, attempt] {
		return self && call->Attempts == attempt && std::exchange(call->IsSent, false);
	};
	if(m_ViewLog) // without the device's identity, by which a guest signs in
		Log(call->Name + " Start!\n" + (call->Writes.empty() ? call->Parameter : ToJson(call->Writes)));
	BackEnd().ExecuteCloudScript(call->Name, RequestOf(*call),
	                             {[this, takes, call](const CloudScriptResult &result) {
		                              if(takes())
			                              ExecuteCloudScriptSuccess(call, result);
	                              },
	                              [this, takes, call](const ServiceError &error) {
		                              if(takes())
			                              ExecuteCloudScriptFailure(call, error);
	                              }});
}

// The request of this attempt is over, whatever came of it.
void Manager_Playfab::AnswerArrived(QueuedFunction &call, bool success)
{
	if(std::exchange(call.IsCounted, false)) {
		CallChange(false);
		CurFunctionRunStack--;
	}
	CurFunctionErrorStack += !success;
	isExecuteScriptSuccess = success;
}

void Manager_Playfab::EndFunction(const Ref<QueuedFunction> &call, FunctionStatus status)
{
	if(call->FailLoop)
		FunctionEndList.emplace_back(call->Name, status);
	std::erase(FunctionStack, call);
	CurFunctionName.clear();
}

Manager_Playfab::FunctionStatus Manager_Playfab::CurFunctionStatusCheck(std::string_view function)
{
	auto end =
	        std::find_if(FunctionEndList.begin(), FunctionEndList.end(), [&](const auto &end) { return end.first == function; });
	if(end != FunctionEndList.end()) {
		CurFunctionStatus = end->second;
		if(CurFunctionStatus == FunctionStatus::Success)
			FunctionEndList.erase(end);
	} else if(CurFunctionName != function)
		CurFunctionStatus = FunctionStatus::Other;
	else if(CurFunctionErrorStack == 0)
		CurFunctionStatus = FunctionStatus::Run;
	else
		CurFunctionStatus = FunctionStack.front()->IsHeld ? FunctionStatus::LoopWait : FunctionStatus::Loop;
	return CurFunctionStatus;
}
