#include "engine/core/world.h"
#include "engine/input/input.h"
#include "engine/text/utf8.h"
#include "engine/ui/controls.h"
#include "engine/ui/text.h"

namespace engine {
namespace {

Handle<InputField> s_Focused;

bool BlinksOn()
{
	constexpr double kBlink = 0.5;
	return int(World::Get().Clock.RealTime() / kBlink) % 2 == 0;
}

} // namespace

bool InputField::HasFocus() const { return s_Focused == this; }

void InputField::Focus()
{
	if(!IsInteractable() || HasFocus())
		return;
	if(s_Focused)
		s_Focused->Leave();
	s_Focused = this;
	Show();
}

void InputField::Leave()
{
	if(!HasFocus())
		return;
	s_Focused = nullptr;
	Show();
	Run(done, text);
}

void InputField::SetText(std::string value)
{
	if(limit > 0)
		while(CountLetters(value) > limit)
			value = DropLastLetter(value);
	if(value == text)
		return;
	text = std::move(value);
	Show();
	Run(change, text);
}

void InputField::Show()
{
	m_CaretShown = HasFocus() && BlinksOn();
	if(label) {
		std::string shown = password ? std::string(size_t(CountLetters(text)), '*') : text;
		label->SetText(shown + (m_CaretShown ? "|" : ""));
	}
	if(hint)
		hint->GetObject().SetActive(text.empty() && !HasFocus());
}

void InputField::OnCreated() { Show(); }

void InputField::OnDisabled()
{
	Control::OnDisabled();
	Leave();
}

void InputField::OnPointerClick(PointerEvent &) { Focus(); }

void InputField::OnStep()
{
	if(!HasFocus())
		return;
	std::string edited = text;
	std::string_view typed = input::Typed();
	while(!typed.empty()) {
		char32_t letter = TakeCodePoint(typed);
		if(letter == '\b')
			edited = DropLastLetter(edited);
		else if(letter >= ' ' && (!digits || (letter >= '0' && letter <= '9')))
			AppendCodePoint(edited, letter);
	}
	if(input::KeyDown(Key::Backspace))
		edited = DropLastLetter(edited);
	SetText(std::move(edited));
	if(m_CaretShown != BlinksOn())
		Show();

	bool elsewhere = input::PointerDown() && !GetObject().Layout()->ContainsScreen(input::PointerPosition());
	if(input::KeyDown(Key::Enter) || input::KeyDown(Key::Escape) || elsewhere)
		Leave();
}

COMPONENT_EXTENDS(InputField, Control, text, limit, digits, password, label, hint, change, done)

} // namespace engine
