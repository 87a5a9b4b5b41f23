// Connections that failed, as the game reports them.

#include "engine/core/log.h"
#include "services/embedded/write_handler.h"

namespace {

const WriteHandler errorLog("ErrorLog", nullptr,
                            [](WriteCall &write) { LogWarning("A player's connection failed: " + write.Text("Error")); });

} // namespace
