// The player's resources: every change that the game makes itself, and the counters that show them.

#include "backend/manager_playfab.h"
#include "core/helpers/static_function.h"
#include "core/kit/manager_bundle_data.h"
#include "core/records/goods.h"
#include "core/records/lookup.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text.h"
#include "lobby/frame/manager_ui.h"
#include "lobby/frame/player_picture.h"
#include "lobby/frame/resource_view.h"
#include "rules/account.h"
#include "rules/resources.h"

namespace {

struct Counter {
	const char *resource;
	const char *name; // "Top/Group_Resource/Image_" and this
};

// Each name serves twice: it ends the path of the counter's node, and it is the word that
// ResourceSetting looks for. ResourceRefresh draws every row, so a new row needs a node of that
// name in the bar.
const Counter kCounters[] = {
        {kGold, "Gold"},           {kDiamonds, "Diamond"},        {kStone, "Stone"}, {kWood, "Wood"},
        {kSupplies, "Material"},   {kTestReports, "TestReport"},  {kPrium, "Prium"}, {kLenium, "Lenium"},
        {kGoldPaint, "GoldPaint"}, {kSilverPaint, "SilverPaint"}, {kBooks, "Book"},  {kWreck, "Wreck"},
};

Obj CounterOf(const Manager_UI &frame, const Counter &counter)
{
	return frame.Find("Top/Group_Resource/Image_" + std::string(counter.name));
}

// Decides nothing itself: both ways of showing a price come here with canPay already settled, so
// the colour of the owned count and the two marks cannot disagree.
void FillPrice(const Object &price, const std::string &picture, int count, int amount, bool canPay)
{
	price.Find<Image>("Image_Icon")->SetSprite(Manager_BundleData::Instance()->GetImage("ui_material", picture));
	Handle<Text> owned = price.Find<Text>("Text_Cur");
	owned->SetText(Manager_Playfab::NumberChange(count));
	owned->SetColor(StaticFunction::GetColor(canPay ? "Blue" : "Red", 1));
	price.Find<Text>("Text_Price")->SetText(Manager_Playfab::NumberChange(amount));
	price.Find("Image_Check")->SetActive(canPay);
	price.Find("Image_Fail")->SetActive(!canPay);
}

} // namespace

void ResourceView::Draw(const Object &counter, std::string_view resource)
{
	const int count = ResourceCount(resource);
	counter.Find<Text>("Text")->SetText(Manager_Playfab::NumberChange(count));
	if(Obj store = counter.TryFind("Image_FG")) {
		// The casts keep the fraction: 150 of a cap of 200 fills 0.75 and stays white, while 200
		// or more gives at least 1 and turns red.
		const float fill = float(count) / float(StorageCap(resource));
		store->Get<Image>()->SetFill(fill);
		store->Get<Image>()->SetColor(StaticFunction::GetColor(fill >= 1 ? "Red" : "White", 0.6f));
	}
}

void ResourceView::DrawPrice(const Object &price, std::string_view resource, int amount, bool canPay)
{
	// The resource must have a row in the list, since its picture is read straight from the
	// result.
	FillPrice(price, FindIndex(Tables().MaterialStatusList, resource)->ImageResource, ResourceCount(resource), amount, canPay);
}

void Manager_UI::ResourceChange(MaterialData &materialData, int count, bool isRefresh, bool isNoLimit)
{
	Log("Index : " + materialData.Index + " / Count : " + std::to_string(count));
	// The change is made whatever isRefresh says; the flag only decides about the redraw. A caller
	// with several changes can pass false and call ResourceRefresh once at the end.
	if(ChangeResource(materialData, count, isNoLimit, World::Get().Clock.UtcNow()) && isRefresh)
		ResourceRefresh();
}

void Manager_UI::ResourceChange(const std::string &materialIndex, int count, bool isRefresh, bool isNoLimit)
{
	Log("Resource Change : " + materialIndex + " / " + std::to_string(count));
	ResourceChange(ResourceStack(materialIndex), count, isRefresh, isNoLimit);
}

void Manager_UI::ResourceSetting(std::string_view ResourceSet)
{
	// Underscores at both ends make whole names match: "Gold_Stone" becomes "_Gold_Stone_", which
	// contains "_Gold_" but not "_GoldPaint_". An empty set hides every counter of the bar.
	std::string parts = "_" + std::string(ResourceSet) + "_";
	for(const Counter &counter : kCounters)
		CounterOf(*this, counter)->SetActive(parts.find("_" + std::string(counter.name) + "_") != parts.npos);
}

void Manager_UI::ResourceRefresh()
{
	// Hidden counters are drawn too, so ResourceSetting can show one later without a redraw.
	for(const Counter &counter : kCounters)
		ResourceView::Draw(*CounterOf(*this, counter), counter.resource);
	ResourceView::RefreshAll();
}

bool Manager_UI::ResourceConditionSet(Obj node, const std::string &ResourceIndex, int Price)
{
	// An index without a row is allowed here: an empty status takes its place, and the count and
	// price are still drawn. The temporary stack carries only Count, which is all the other
	// overload reads.
	Ref<MaterialStatus> status = FindIndex(Manager_Playfab::Instance()->MaterialStatusList, ResourceIndex);
	MaterialData owned;
	owned.Count = ResourceCount(ResourceIndex);
	return ResourceConditionSet(node, status ? *status : MaterialStatus(), owned, Price);
}

bool Manager_UI::ResourceConditionSet(Obj node, const MaterialStatus &materialStatus, const MaterialData &materialData, int Price)
{
	// Even a price of 0 needs at least one piece: owning 0 at price 0 fails, owning 5 at price 5
	// passes.
	const bool canPay = materialData.Count >= Price && materialData.Count >= 1;
	FillPrice(*node, materialStatus.ImageResource, materialData.Count, Price, canPay);
	return canPay;
}

void Manager_UI::PlayerRefresh()
{
	const Manager_Playfab &back = *Manager_Playfab::Instance();
	Sprite frame = PlayerFramePicture(back.m_PlayerIcon), icon = PlayerEmblemPicture(back.m_PlayerIcon);
	int level = back.PlayerData.Level;
	float experience = float(back.PlayerData.Experience) / float(StaticFunction::GetAccountRequireExp(level));

	// The bar and the options popup hold the same group of nodes, so one loop keeps the two alike.
	for(const char *path : {"Top/Group_Player", "Popup_Option/Image_Popup/Group_General/Group_Info/Group_Player"}) {
		Obj player = Find(path);
		player->Find<Image>("Image_Frame")->SetSprite(frame);
		player->Find<Image>("Image_PlayerIcon")->SetSprite(icon);
		player->Find<Text>("Text_Level")->SetText("Lv." + std::to_string(level));
		player->Find<Text>("Text_Name")->SetText(back.m_PlayerName);
		player->Find<Image>("Image_FG")->SetFill(experience);
	}
}
