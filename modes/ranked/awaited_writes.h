#pragma once
// Each write of ranked play is awaited by its data type, so that screens can hold still until
// the answer has come.

#include "rules/ranked_writes.h"

enum class Sending { WithNextBatch, AtOnce };

void QueueAwaited(WriteKind kind, const WriteValues &values = {}, Sending sending = Sending::WithNextBatch);
bool IsAwaited(WriteKind kind);

// The back end pays a claim at once. The game owes it until its popup shows, or the player leaves before that.
void CreditPendingRewards();
