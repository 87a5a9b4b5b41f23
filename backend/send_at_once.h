#pragma once

#include "backend/manager_playfab.h"
#include "rules/writes.h"

// A write whose answer the player waits for: it leaves with all that is queued before it, without waiting for the batch.
inline void SendAtOnce(WriteKind kind, const WriteValues &values = {})
{
	QueueWrite(kind, values);
	Manager_Playfab::Instance()->ImmediateSendData = true;
}
