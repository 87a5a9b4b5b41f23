#pragma once
// A screen that shows the pieces every screen is made of: a panel that fades, a long list,
// cards on a grid, volumes, languages. Its layout is content/scenes/gallery/kit.xml; a
// journey plays it.

#include "core/kit/drag.h"
#include "core/kit/tween_ui.h"

class KitGallery : public FormationGrid {
public:
	Handle<TweenUI> Tween;
	Handle<CanvasGroup> Message;
	Handle<RecyclingList> List;
	int Rows = 500;

	void OnFirstRun() override;

	// --- Handlers
	void ShowMessage(); // and hides it again
	void Language(std::string code);
	void Master(float volume);
	void Music(float volume);

	// --- The grid: one row, cards of two cells
	int ShipLength(int) const override { return 2; }
	bool Formation_ShipPositionCheck(int RemoveSlot, int Cur_X, int Cur_Y) override;
	void Formation_ShipPosition_DragSet(int Slot, int Cur_X, int Cur_Y) override;

private:
	void ShowVolume(const char *parameter, const char *path);
	std::map<int, int> m_Columns{{0, 1}, {1, 5}}; // of the cards' heads
	bool m_IsMessageShown = false;
};
