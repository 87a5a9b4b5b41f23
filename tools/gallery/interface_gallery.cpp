// What the gallery of elements cannot say in its layout: the rows of a list and a radar chart.

#include "core/game.h"
#include "engine/ui/scroll.h"
#include "engine/ui/text.h"

class InterfaceGallery : public Component {
public:
	Handle<RecyclingList> List;
	Handle<MeshGraphic> Radar;
	Obj Popup;

	void OnCreated() override
	{
		List->SetCount(200);
		DrawRadar({0.9f, 0.75f, 0.35f, 0.6f, 0.2f, 0.7f});
	}
	void OnFirstRun() override { List->Refill(); }

	void ShowPopup() { Popup->SetActive(true); }
	void HidePopup() { Popup->SetActive(false); }

	void DrawRow(Obj cell)
	{
		int row = std::stoi(cell->GetName());
		const char *const classes[] = {"BB", "CL", "DD", "CV", "SS"};
		const char *const names[] = {"Iron Duke", "Arethusa", "Swift", "Argus", "Triton"};
		cell->Find("Image_Icon")
		        ->Get<Image>()
		        ->SetSprite(FindSprite("ui_general", std::string("UI_Icon_ShipType_") + classes[row % 5]));
		cell->Find("Text_Name")->Get<Text>()->SetText(names[row % 5]);
		cell->Find("Text_Level")->Get<Text>()->SetText("Lv " + std::to_string(row + 1));
		cell->Find("Gauge/Image_FG")->Get<Image>()->SetFill(1 - float(row * 37 % 80) / 100);
	}

private:
	void DrawRadar(const std::vector<float> &values)
	{
		constexpr float kRadius = 92;
		std::vector<Vec2> points{Vec2(0)};
		std::vector<int> triangles;
		int count = int(values.size());
		for(int i = 0; i < count; i++) {
			float angle = (30 - 360.f / float(count) * float(i)) * kDegToRad;
			points.push_back(Vec2(std::cos(angle), std::sin(angle)) * kRadius * values[size_t(i)]);
			triangles.insert(triangles.end(), {0, i + 1, (i + 1) % count + 1});
		}
		Radar->SetMesh(std::move(points), std::move(triangles));
	}
};

COMPONENT(InterfaceGallery, List, Radar, Popup)
HANDLERS(InterfaceGallery, ShowPopup, HidePopup, DrawRow)
