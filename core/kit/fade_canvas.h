#pragma once
// A cover over its canvas that fades between opaque and clear, on game time: the harbour comes
// out from under it, and cinematics cut through it. `opacity` and `color` may be written at any time.

#include "core/game.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"

class FadeCanvas : public Component {
public:
	Handle<CanvasGroup> canvasGroup;
	Handle<Image> fade; // the cover; the first picture on or below the object if none is set
	float opacity = 1;  // 0 clear, 1 opaque
	Color color{0, 0, 0, 1};

	// --- Of the fade under way. A new one starts from what the last has reached.
	double startTime = 0;
	float startOpacity = 1;
	int endOpacity = 1;
	float duration = 0;
	bool isFading = false;

	void FadeIn(float duration); // to clear
	void FadeOut(float duration);

	void OnCreated() override;
	void OnStep() override;

private:
	void Start(int end, float seconds);
};
