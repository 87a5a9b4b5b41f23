// Records that the game alone decides about.

#include "rules/common_writes.h"
#include "services/embedded/write_handler.h"

namespace {

// The record that the game sends replaces the player's whole; no rule is consulted, so the last
// write wins.
const WriteHandler options(kOptionsWrite,
                           [](WriteCall &write) { write.Player.OptionData = write.Record<OptionData>("OptionData"); });

const WriteHandler tips(kToolTipWrite,
                        [](WriteCall &write) { write.Player.ToolTipStatus = write.Record<ToolTipStatus>("ToolTipStatus"); });

} // namespace
