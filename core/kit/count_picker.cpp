/*
 * The slider alone holds the count, while m_Most holds the limit. A new range and a player's slide
 * both end in ShowCount, which updates text and buttons before it calls the change handlers.
 */
#include "core/kit/count_picker.h"

#include "core/kit/elements.h"
#include "engine/ui/controls.h"

COMPONENT(CountPicker, change)
HANDLERS(CountPicker, Step, Slid)

void CountPicker::Start(int most) { SetRange(std::max(most, 0), 1); }

void CountPicker::LowerTo(int most)
{
	if(most < m_Most)
		SetRange(std::max(most, 0), Count());
}

int CountPicker::Count() const { return int(Find<Slider>("Slider")->GetValue()); }

void CountPicker::Step(int by) { Find<Slider>("Slider")->SetValue(float(Count() + by)); }

void CountPicker::Slid()
{
	if(m_IsSetting)
		return;
	PlaySound();
	ShowCount();
}

void CountPicker::SetRange(int most, int count)
{
	const Handle<Slider> slider = Find<Slider>("Slider");
	m_Most = most;
	m_IsSetting = true;
	// The minimum drops to 0 first so that it can't exceed a new maximum of 0; it then rises to 1
	// unless the limit is 0.
	slider->SetMin(0);
	slider->SetMax(float(most));
	slider->SetMin(float(std::min(most, 1)));
	slider->SetValue(float(count));
	m_IsSetting = false;
	ShowCount();
}

void CountPicker::ShowCount() const
{
	SetText(GetHost(), "Text_Count", OutOf(Count(), m_Most));
	Find<Button>("Minus")->SetInteractable(Count() > 1);
	Find<Button>("Plus")->SetInteractable(Count() < m_Most);
	CallHandlers(change, GetObject());
}
