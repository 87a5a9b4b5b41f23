// Materials that are upgraded, exchanged, broken up or opened.

#include "rules/materials.h"

#include "core/records/game_tables.h"
#include "core/records/goods.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "rules/items.h"
#include "services/embedded/write_handler.h"

namespace {

// The result refers to the record in the tables, not to a copy, so a handler can use it for the
// whole write.
const MaterialStatus &MaterialOf(const WriteCall &write)
{
	const Ref<MaterialStatus> &material = FindIndex(Tables().MaterialStatusList, write.Text("TargetIndex"));
	write.Require(material != nullptr, "there is no such material");
	return *material;
}

// TradeOf turns the material into a trade; upgrading, exchanging and breaking up differ only in
// that function. Count says how often the trade is made.
template<Trade (*TradeOf)(const MaterialStatus &)>
void Deal(WriteCall &write)
{
	write.Require(MakeTrade(TradeOf(MaterialOf(write)), write.Number("Count"), write.Time("StartTime")),
	              "that can't be done so often");
}

// Also when there is no room for it: it is paid for.
void GiveContent(const WriteCall &write, const MaterialStatus &material)
{
	constexpr int kFineDrawingCompleteness = 3;
	// The weights add up to 100, and the first two places can't be drawn.
	const std::vector<float> kBoxOdds = {0, 0, 70, 25, 5}; // by grade
	if(material.Index == kShipDrawings)
		return write.GiveShip(MakeShip(DrawShip("Ship")));
	if(material.Index == kMasterDrawings)
		return write.GiveShip(MakeShip(DrawShip("Quick"), kFineDrawingCompleteness));
	// Only a box that needs a key uses the odds above; others use DrawPart's defaults.
	const DrawnPart part = NeedsKey(material) ? DrawPart("", kBoxOdds) : DrawPart();
	write.GivePart(MakePart(part.Index, part.Grade, write.Now));
}

const WriteHandler upgrade(kMaterialUpgradeWrite, Deal<UpgradeOf>);
const WriteHandler exchange(kMaterialExchangeWrite, Deal<ExchangeOf>);

const WriteHandler use(kMaterialUseWrite, [](WriteCall &write) {
	const MaterialStatus &material = MaterialOf(write);
	// Wrecks leave before the opening rules, which would hold them to a Count of 1.
	if(material.Index == kWreck)
		return Deal<BreakUpOf>(write);
	const Price price = OpeningPrice(material, write.Flag("isAds"));
	// Pay stands last in the chain, so a wrong count or an empty price is refused before anything
	// is taken.
	write.Require(write.Number("Count") == 1 && !price.empty() && Pay(price, write.Time("StartTime")), "that can't be opened");
	if(write.Flag("isAds"))
		write.CountAd("BoxOpenAdsView");
	GiveContent(write, material);
});

} // namespace
