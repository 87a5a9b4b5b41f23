// Stands in for the title screen: asks for the asset packs and is ready for their popup at once.

#include "core/kit/manager_pad.h"

class PackGallery : public Component {
public:
	void OnFirstRun() override
	{
		Manager_Pad::Instance()->AssetBundleStart();
		Manager_Pad::Instance()->isUISetting = true;
	}
	void OnStep() override { Find("Ready")->SetActive(Manager_Pad::Instance()->isAllBundleLoaded); }
};
COMPONENT(PackGallery)
