#pragma once
// One of the player's materials, and what can be done with it: plates are upgraded, wrecks broken up, stone and
// wood exchanged, each in a popup that asks how often; drawings and boxes are used at once.

#include "core/game.h"
#include "core/records/catalogue.h"
#include "core/records/player.h"

struct Trade;

class MaterialPopup : public Component {
public:
	struct Action;

	void Material_MaterialClick(const MaterialData &materialData);
	void LobbyWreckUse(); // straight from the lobby's home

	void Material_UpgradePopup();
	void Material_UpgradeResourceRefresh();
	void Material_UpgradeConfirm();
	void Material_UsePopup();
	void Material_UseResourceRefresh();
	void Material_UseConfirm();
	void Material_ExchangePopup();
	void Material_ExchangeResourceRefresh();
	void Material_ExchangeConfirm();

	// What it gives is drawn by the back end. A watched ad spares the key.
	void UseAtOnce(bool isAds);

private:
	Obj Window(const std::string &name) const { return Find("Popup_" + name + "/Image_Popup"); }
	void Material_MaterialPopupRefresh() const;
	void OpenAction(const std::string &name, const Trade &trade);
	int CountIn(const std::string &name) const;
	void Confirm(const Action &action);

	Ref<MaterialStatus> Current_MaterialStatus;
};
