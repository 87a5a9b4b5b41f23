// Every ship of the catalogue side by side, a class at a time: the scene "GalleryFleet" shows
// at a glance which one does not look like herself. Its journey takes the pictures.

#include "core/models/model_library.h"
#include "core/records/ship_plan.h"
#include "engine/data/json.h"
#include "engine/data/resources.h"
#include "engine/draw/text_mesh.h"

class GalleryFleet : public Component {
public:
	std::vector<std::string> classes; // one after the other
	float each = 1;                   // seconds that a class is shown
	int columns = 5;
	Vec2 room{29, 24}; // a ship's, across and in depth

	void OnFirstRun() override
	{
		m_Plans = FromJson<std::vector<ShipPlan>>(ReadResource("ships.json"), "ships.json");
		Show();
	}

	void OnStep() override
	{
		size_t page = std::min(size_t(World::Get().Clock.Time() / each), classes.size() - 1);
		if(page == m_Page)
			return;
		m_Page = page;
		Show();
	}

private:
	void Show()
	{
		for(Obj &old : GetObject().Children())
			Destroy(old);
		std::vector<const ShipPlan *> shown;
		for(const ShipPlan &plan : m_Plans)
			if(classes[m_Page].find(plan.Type) != std::string::npos)
				shown.push_back(&plan);
		int rows = (int(shown.size()) + columns - 1) / columns;
		for(int i = 0; i < int(shown.size()); i++)
			Moor(*shown[size_t(i)], Vec2(i % columns, rows - 1 - i / columns) - Vec2(columns - 1, rows - 1) / 2.f);
	}

	void Moor(const ShipPlan &plan, Vec2 place)
	{
		Vec3 berth{place.x * room.x, 0, place.y * room.y};
		Obj ship = Clone(FindModel("shipobject_" + plan.Nation, plan.Model()), &GetObject());
		ship->SetLocalPosition(berth);
		ship->SetLocalEuler({0, 90, 0});
		ship->SetLocalScale(Vec3(room.x * 0.92f / plan.Length)); // all alike in length: their shapes are to be compared
		Obj label = NewObject("Name", &GetObject());
		label->SetLocalPosition(berth + Vec3(0, 0.8f, -4));
		label->SetLocalEuler({25, 0, 0});
		Handle<TextMesh> text = label->Add<TextMesh>();
		text->text = plan.Nation + " " + plan.Name;
		text->font = "NotoSansDisplay-Bold";
		text->characterSize = 0.6f;
	}

	std::vector<ShipPlan> m_Plans;
	size_t m_Page = 0;
};
COMPONENT(GalleryFleet, classes, each, columns, room)
