// What the galleries of elements cannot say in their layouts: the rows of a list and radar charts.

#include "core/game.h"
#include "core/kit/radar_chart.h"
#include "engine/ui/scroll.h"
#include "engine/ui/text.h"

class InterfaceGallery : public Component {
public:
	Handle<RecyclingList> List;
	Obj Popup;

	void OnCreated() override { List->SetCount(200); }
	void OnFirstRun() override { List->Refill(); }

	void ShowPopup() { Popup->SetActive(true); }
	void HidePopup() { Popup->SetActive(false); }

	void DrawRow(Obj cell, int row)
	{
		if(row < 0)
			return;
		const char *const classes[] = {"BB", "CL", "DD", "CV", "SS"};
		const char *const names[] = {"Iron Duke", "Arethusa", "Swift", "Argus", "Triton"};
		cell->Find("Image_Icon")
		        ->Get<Image>()
		        ->SetSprite(FindSprite("ui_general", std::string("UI_Icon_ShipType_") + classes[row % 5]));
		cell->Find("Text_Name")->Get<Text>()->SetText(names[row % 5]);
		cell->Find("Text_Level")->Get<Text>()->SetText("Lv " + std::to_string(row + 1));
		cell->Find("Gauge/Image_FG")->Get<Image>()->SetFill(1 - float(row * 37 % 80) / 100);
	}
};

// A radar chart with values from the layout.
class GalleryRadar : public Component {
public:
	float Radius = 60;
	std::vector<float> Values;
	void OnCreated() override { DrawRadarChart(*Get<MeshGraphic>(), Radius, Values); }
};

COMPONENT(GalleryRadar, Radius, Values)
COMPONENT(InterfaceGallery, List, Popup)
HANDLERS(InterfaceGallery, ShowPopup, HidePopup, DrawRow)
