/*
 * Hands out pictures, models and panels by bundle and name. GetImage and GetGameObject both go
 * through LoadAssetBundle first, which notes a bundle in List_AssetBundle at its first use, and
 * then look the thing up by its names. What is missing becomes DefaultSprite or an empty handle.
 * The prefix "ui_" decides how a bundle is treated: whether its existence is checked, and whether
 * its objects are cards or models.
 */
#include "core/kit/manager_bundle_data.h"

#include "core/kit/manager_pad.h"
#include "core/models/model_library.h"
#include "engine/data/resources.h"
#include "engine/platform/platform.h"
#include "engine/tree/tree.h"

COMPONENT(Manager_BundleData)

namespace {

bool IsPictures(const std::string &bundle) { return bundle.starts_with("ui_"); }

} // namespace

void Manager_BundleData::OnCreated()
{
	// A phone starts with none: they come with its asset packs.
	if(Register(Lives::ThroughScenes) && GetPlatform() != Platform::Android)
		Refresh();
}

void Manager_BundleData::Refresh()
{
	// With the list emptied, each bundle is checked again instead of being answered from it.
	// Panels already built stay in m_Panels.
	List_AssetBundle.clear();
	for(const char *bundle : {"ui_ship",
	                          "ui_part",
	                          "ui_commander_crew",
	                          "ui_material",
	                          "ui_dialog",
	                          "ui_general",
	                          "ui_player",
	                          "ui_synergy",
	                          "ui_wareffort",
	                          "ui_pvp",
	                          "shipobject_common",
	                          "object_environment",
	                          "object_npc",
	                          "object_aircraft_ally",
	                          "object_aircraft_enemy",
	                          "object_signalflag",
	                          "particle",
	                          "shipobject_de",
	                          "shipobject_jp",
	                          "shipobject_kr",
	                          "shipobject_ru",
	                          "shipobject_uk",
	                          "shipobject_us",
	                          "shipobject_fr"})
		LoadAssetBundle(bundle);
}

Routine Manager_BundleData::Refresh_Delay()
{
	// Unlike Refresh, this adds to the list without clearing it, and does nothing when there is no
	// Manager_Pad.
	co_await NextFrame();
	if(const Handle<Manager_Pad> packs = Manager_Pad::Instance())
		for(const std::string &name : packs->ondemandAssetPackNameList)
			LoadAssetBundle(name);
}

bool Manager_BundleData::LoadAssetBundle(const std::string &BundleName)
{
	if(std::find(List_AssetBundle.begin(), List_AssetBundle.end(), BundleName) != List_AssetBundle.end())
		return true;
	// Only picture bundles can fail here. Any other name is accepted and noted, so a wrong one is
	// not noticed before the model is looked up.
	if(IsPictures(BundleName) && !HasPictures(BundleName))
		return false;
	List_AssetBundle.push_back(BundleName);
	return true;
}

Sprite Manager_BundleData::GetImage(const std::string &BundleName, const std::string &ImageName)
{
	if(ImageName.empty() || !LoadAssetBundle(BundleName))
		return DefaultSprite;
	Sprite sprite = FindSprite(BundleName, ImageName);
	// A sprite that has a maker counts only if HasPortrait confirms its name; otherwise the
	// default takes its place.
	return sprite && (!sprite->maker || HasPortrait(ImageName)) ? sprite : DefaultSprite;
}

Obj Manager_BundleData::GetGameObject(const std::string &BundleName, const std::string &ObjectName)
{
	if(ObjectName.empty() || !LoadAssetBundle(BundleName))
		return {};
	return IsPictures(BundleName) ? FindPanel(BundleName + "/" + ObjectName) : FindModel(BundleName, ObjectName);
}

// Interface bundles also hold panels, written as cards. Their templates wait below the manager, out of sight.
Obj Manager_BundleData::FindPanel(const std::string &card)
{
	// A reference into the map, so that the assignment at the end stores the panel. A card without
	// a file leaves an empty entry, and the next request looks for the file again.
	Obj &panel = m_Panels[card];
	if(panel || !HasResource(card + ".xml"))
		return panel;
	Obj shelf = GetObject().TryFind("Panels");
	if(!shelf) {
		shelf = NewObject("Panels", &GetObject());
		// Switched off before a card is built below it, so that no template is ever active in the
		// scene.
		shelf->SetActive(false);
	}
	return panel = BuildCard(card, shelf);
}
