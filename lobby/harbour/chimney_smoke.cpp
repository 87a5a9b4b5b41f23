// The smoke of the port's chimneys: a sheet of pictures, shown one after the other.

#include "engine/draw/renderer.h"
#include "core/game.h"

class NavalBase_Smoke : public Component {
public:
	int columns = 2, rows = 2;
	float framesPerSecond = 10;
	int index = 0; // of the picture shown, from the lower left

	void OnEnabled() override { StartRoutine(Run()); } // it ends whenever the harbour is switched off

private:
	Routine Run()
	{
		Ref<Material> material = Get<Renderer>()->GetSharedMaterial();
		material->SetTextureScale("_MainTex", {1 / float(columns), 1 / float(rows)});
		for(;;) {
			index = (index + 1) % (columns * rows);
			material->SetTextureOffset("_MainTex",
			                           {float(index % columns) / float(columns), float(index / columns) / float(rows)});
			co_await Seconds(1 / framesPerSecond);
		}
	}
};
COMPONENT(NavalBase_Smoke, columns, rows, framesPerSecond)
