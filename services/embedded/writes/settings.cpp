// Records that the game alone decides about.

#include "services/embedded/write_handler.h"

namespace {

const WriteHandler options("OptionData", nullptr,
                           [](WriteCall &write) { write.Player.OptionData = write.Record<OptionData>("OptionData"); });

const WriteHandler tips("ToolTipRefresh", nullptr,
                        [](WriteCall &write) { write.Player.ToolTipStatus = write.Record<ToolTipStatus>("ToolTipStatus"); });

} // namespace
