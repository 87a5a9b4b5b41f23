/*
 * Holds the run's one client, made on first use unless SetBackEnd came before.
 */
#include "services/backend_client.h"

#include "engine/core/world.h"
#include "engine/data/user_folder.h"
#include "services/embedded/embedded_back_end.h"

namespace {

std::unique_ptr<BackEndClient> s_Client;

// A run that ends takes its sign-in with it.
const engine::System endOfRun(
        engine::Phase::Input, 0, [] {}, nullptr, [] { s_Client.reset(); });

} // namespace

BackEndClient &BackEnd()
{
	if(!s_Client)
		s_Client = std::make_unique<EmbeddedBackEnd>(engine::UserFolder() + "/accounts.db");
	return *s_Client;
}

// The former client is destroyed here, and references from BackEnd() end with it.
void SetBackEnd(std::unique_ptr<BackEndClient> client) { s_Client = std::move(client); }
