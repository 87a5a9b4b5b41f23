/*
 * Moves opacity in a straight line from where it stands to 0 or 1, and hands it to the canvas
 * group at every step, fading or not, so that a value written from outside shows too.
 */
#include "core/kit/fade_canvas.h"

COMPONENT(FadeCanvas, fade, opacity, color)
HANDLERS(FadeCanvas, FadeIn, FadeOut)

void FadeCanvas::OnCreated()
{
	canvasGroup = Get<CanvasGroup>();
	if(!fade)
		fade = GetObject().GetBelow<Image>(true);
}

void FadeCanvas::FadeIn(float seconds) { Start(0, seconds); }
void FadeCanvas::FadeOut(float seconds) { Start(1, seconds); }

void FadeCanvas::Start(int end, float seconds)
{
	duration = seconds;
	startTime = World::Get().Clock.PreciseTime();
	startOpacity = opacity;
	endOpacity = end;
	if(fade)
		fade->SetColor(color);
	isFading = true;
}

void FadeCanvas::OnStep()
{
	if(isFading && duration > 0) {
		float passed = std::clamp(float(World::Get().Clock.PreciseTime() - startTime) / duration, 0.f, 1.f);
		// The end value is taken exactly, since the next line ends the fade only when the two are
		// equal.
		opacity = passed >= 1 ? float(endOpacity) : Lerp(startOpacity, float(endOpacity), passed);
		isFading = opacity != float(endOpacity);
	}
	canvasGroup->SetAlpha(opacity);
}
