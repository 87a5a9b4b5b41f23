#pragma once
// Pictures, models and other templates by bundle and name. A bundle is a folder of the
// packaged content, or a family of models; it is loaded when it is first asked for and stays.

#include "core/kit/singleton.h"
#include "engine/ui/picture.h"

class Manager_BundleData : public Orvendale::Singleton<Manager_BundleData> {
public:
	Sprite DefaultSprite = engine::DefaultSprite(); // for what a bundle lacks
	std::vector<std::string> List_AssetBundle;      // loaded, in order

	void OnCreated() override;
	void Refresh();          // the bundles that a run starts with
	Routine Refresh_Delay(); // a frame later, those that a phone would fetch as asset packs
	// False when there is no such bundle.
	bool LoadAssetBundle(const std::string &BundleName);

	Sprite GetImage(const std::string &BundleName, const std::string &ImageName);
	// A template to clone; none when it is missing.
	Obj GetGameObject(const std::string &BundleName, const std::string &ObjectName);
	// The same for a card that belongs to no bundle, by its folder.
	Obj InitObj(const std::string &FolderName, const std::string &ObjectName) { return FindPanel(FolderName + "/" + ObjectName); }
	// And for a picture that belongs to none; null when it is missing.
	static Sprite GetTexture(const std::string &FolderName, const std::string &TextureName)
	{
		return FindSprite(FolderName, TextureName);
	}

private:
	Obj FindPanel(const std::string &card);
	std::map<std::string, Obj> m_Panels; // templates of interface bundles
};
