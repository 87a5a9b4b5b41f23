// Connections that failed, as the game reports them.

#include "engine/core/log.h"
#include "rules/common_writes.h"
#include "services/embedded/write_handler.h"

namespace {

const WriteHandler errorLog(kErrorLogWrite,
                            [](WriteCall &write) { LogWarning("A player's connection failed: " + write.Text("Error")); });

} // namespace
