// Two small reads: the back end's catalogue, whose answer the load waits for, and the version
// that every cloud call carries.

#include "backend/manager_playfab.h"

#include <charconv>

void Manager_Playfab::GetCatalog() { StartRoutine(_GetCatalog()); }

Routine Manager_Playfab::_GetCatalog()
{
	CallChange(true);
	co_await NetworkStatusDelay();
	co_await NextFrame();
	co_await While([this] { return m_ErrorCode != 0; });
	Handle<Manager_Playfab> self = this;
	// The items themselves are in the game's tables; that they arrive proves the service.
	BackEnd().GetCatalogItems("Item", {[self](const std::vector<CatalogItem> &) {
		                                   if(!self)
			                                   return;
		                                   self->GetCatalogCheck = true;
		                                   self->CallChange(false);
	                                   },
	                                   [self](const ServiceError &) {
		                                   if(!self)
			                                   return;
		                                   self->CallChange(false);
		                                   self->GetCatalog();
	                                   }});
}

void Manager_Playfab::CallVersionCheck()
{
	BackEnd().GetReadOnlyData({"CallVersion"}, {[self = Handle<Manager_Playfab>(this)](const DataMap &data) {
		                                            const std::string version = data.Get("CallVersion");
		                                            if(self)
			                                            std::from_chars(version.data(), version.data() + version.size(),
			                                                            self->CurFunctionCallVersion);
	                                            },
	                                            [](const ServiceError &) {}});
}
