// Two small reads: the back end's catalogue, whose answer the load waits for, and the version
// that every cloud call carries.

#include "backend/catalogue.h"

#include <charconv>

#include "backend/manager_playfab.h"
#include "core/texts/texts.h"
#include "engine/data/json.h"

namespace {

int ToNumber(const std::string &text)
{
	// The conversion leaves the number untouched when it fails, so empty text, text that starts
	// with a letter and values too large for an int all read as 0. Trailing characters are
	// ignored: "12x" gives 12.
	int number = 0;
	std::from_chars(text.data(), text.data() + text.size(), number);
	return number;
}

// Repeated ids become one entry with a higher count, at the place of their first appearance: A, B,
// A gives A twice and B once. The item class of the first appearance stands.
void AddContent(std::vector<BundleContent> &contents, const std::string &itemClass, const std::string &id, unsigned count)
{
	for(BundleContent &content : contents)
		if(content.Id == id) {
			content.Count += count;
			return;
		}
	contents.push_back({itemClass, id, count});
}

DataMap CustomData(const CatalogItem &item)
{
	// An entry without custom data is read as an empty object, because empty text is not valid
	// JSON.
	return FromJson<DataMap>(item.CustomData.empty() ? "{}" : item.CustomData, item.ItemId);
}

} // namespace

Bundle BundleClassify(const std::vector<CatalogItem> &catalogue, const CatalogItem &item)
{
	Bundle bundle;
	const DataMap custom = CustomData(item);
	bundle.SortOrder = ToNumber(custom.Get("SortOrder"));
	bundle.LimitType = custom.Get("LimitType");
	bundle.LimitCount = ToNumber(custom.Get("LimitCount"));
	bundle.ResourceIndex = custom.Get("ResourceIndex");
	bundle.Tag = item.Tags.empty() ? "" : item.Tags.front();
	// The order is the preference, and the search ends at the first match. An item sold for 20 DA
	// or 500 GO gets the price 20, and one sold in none of these keeps 0.
	for(const char *currency : {"DA", "GO", "RM", "RU", "PS", "HO", "HP"})
		if(const unsigned *price = item.VirtualCurrencyPrices.Find(currency)) {
			bundle.Price = *price;
			break;
		}
	for(const std::string &id : item.BundledItems) {
		// The lookup serves only to find the item class. An id that the catalogue lacks is still
		// listed, with an empty class.
		auto inside =
		        std::find_if(catalogue.begin(), catalogue.end(), [&](const CatalogItem &other) { return other.ItemId == id; });
		AddContent(bundle.Contents, inside == catalogue.end() ? "" : inside->ItemClass, id, 1);
	}
	// Currencies follow the items and bypass the merging, so a currency code cannot be added to an
	// item with the same id.
	for(const auto &[currency, amount] : item.BundledCurrencies)
		bundle.Contents.push_back({"Money", currency, amount});
	return bundle;
}

MaterialStatus MaterialOf(const CatalogItem &item)
{
	const DataMap custom = CustomData(item);
	MaterialStatus material;
	material.Index = item.ItemId;
	material.Name = LocalizingText(item.DisplayName);
	material.Description = LocalizingText(item.Description);
	material.Type = item.Tags.empty() ? "" : item.Tags.front();
	material.SortOrder = ToNumber(custom.Get("SortOrder"));
	material.Grade = ToNumber(custom.Get("Grade"));
	// The two pictures come from different keys: what a bundle uses as its ResourceIndex is the
	// large one here.
	material.ImageResource = custom.Get("SimpleResourceIndex");
	material.Image_Large = custom.Get("ResourceIndex");
	material.ComposeCount = ToNumber(custom.Get("ComposeCount"));
	material.ComposeIndex = custom.Get("NextComposeIndex");
	material.Interaction = custom.Get("InteractionType");
	material.UseableCount = int(item.UsageCount);
	return material;
}

void Manager_Playfab::GetCatalog() { StartRoutine(_GetCatalog()); }

Routine Manager_Playfab::_GetCatalog()
{
	// Counts this request as awaited before the delays begin. Both answers below take the count
	// back, or the waiting display would never end.
	CallChange(true);
	co_await NetworkStatusDelay();
	co_await NextFrame();
	co_await While([this] { return m_ErrorCode != 0; });
	// The answer may come after the manager is gone, so the callbacks hold a handle and test it
	// first.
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
		                                   // The count is released before the next try raises it
		                                   // again. Tries go on until one succeeds, each after the
		                                   // half second in NetworkStatusDelay.
		                                   self->CallChange(false);
		                                   self->GetCatalog();
	                                   }});
}

void Manager_Playfab::CallVersionCheck()
{
	// Only a positive number replaces the current version; a failed read or unreadable text leaves
	// it as it was. RequestOf puts the version into requests built from then on.
	BackEnd().GetReadOnlyData({"CallVersion"}, {[self = Handle<Manager_Playfab>(this)](const DataMap &data) {
		                                            if(const int version = ToNumber(data.Get("CallVersion")); self && version > 0)
			                                            self->CurFunctionCallVersion = version;
	                                            },
	                                            [](const ServiceError &) {}});
}
