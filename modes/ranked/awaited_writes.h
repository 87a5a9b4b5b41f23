#pragma once
// Each write of ranked play is awaited by its data type, so that screens can hold still until
// the answer has come.

#include "rules/ranked_writes.h"

constexpr const char *kRankedCredit = "Ranked"; // owed while rewards wait for their popup

enum class Sending { WithNextBatch, AtOnce };

void QueueAwaited(WriteKind kind, const WriteValues &values = {}, Sending sending = Sending::WithNextBatch);
bool IsAwaited(WriteKind kind);
