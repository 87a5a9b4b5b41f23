#include <climits>

#include "engine/core/world.h"
#include "engine/platform/platform.h"
#include "engine/text/utf8.h"
#include "engine/ui/controls.h"
#include "engine/ui/text.h"

namespace engine {
namespace {

Handle<InputField> s_Focused;
bool s_Shift = false, s_Control = false, s_Alt = false;

bool CanPress(const Handle<Button> &button) { return button && button->IsActive() && button->IsInteractable(); }

// With Control a letter is a command. With Alt, too, it is typed after all: some keyboards send both for AltGr.
bool IsCommand() { return s_Control && !s_Alt; }

void FollowModifiers(const input::Event &event)
{
	bool down = event.kind == input::Event::KeyPress;
	if(!down && event.kind != input::Event::KeyRelease)
		return;
	if(Key(event.code) == Key::Shift)
		s_Shift = down;
	if(Key(event.code) == Key::Control)
		s_Control = down;
	if(Key(event.code) == Key::Alt)
		s_Alt = down;
}

// Keys and letters in the order in which they came. None of them means anything to the game
// behind the field: the Escape that ends typing doesn't close the window, too.
void TypeIntoField()
{
	Handle<InputField> field = s_Focused;
	for(const input::Event &event : std::vector<input::Event>(input::EventsOfFrame())) {
		FollowModifiers(event);
		if(field && field->HasFocus())
			field->Take(event);
	}
	if(field)
		input::ClaimKeys();
}

const System s_Type(Phase::Input, -70, &TypeIntoField, nullptr, [] { s_Shift = s_Control = s_Alt = false; });

} // namespace

// --- Focus.

bool InputField::HasFocus() const { return s_Focused == this; }

void InputField::Focus()
{
	if(!IsInteractable() || HasFocus())
		return;
	if(s_Focused)
		s_Focused->Leave();
	s_Focused = this;
	m_Caret = m_Anchor = CountLetters(text);
	Show();
}

void InputField::Leave()
{
	if(!HasFocus())
		return;
	s_Focused = nullptr;
	m_Composed.clear();
	m_Caret = m_Anchor = 0;
	input::StopText();
	Show();
	Run(done, text);
}

void InputField::OnCreated()
{
	if(label)
		label->SetTags(false);
	Show();
}

void InputField::OnDisabled()
{
	Control::OnDisabled();
	Leave();
}

void InputField::OnStep()
{
	if(!HasFocus())
		return;
	if(input::PointerDown() && !GetObject().Layout()->ContainsScreen(input::PointerPosition()))
		Leave();
	else
		ShowMark();
}

// --- The text.

void InputField::SetText(std::string value)
{
	if(limit > 0)
		value.resize(FindLetter(value, limit));
	int letters = CountLetters(value);
	Change(std::move(value), letters);
}

void InputField::Change(std::string value, int caret)
{
	bool changed = value != text;
	text = std::move(value);
	m_Caret = m_Anchor = caret;
	Show();
	if(changed)
		Run(change, text);
}

// In place of what is selected, as far as there is room.
void InputField::Insert(std::string_view typed)
{
	int from = std::min(m_Caret, m_Anchor), to = std::max(m_Caret, m_Anchor);
	int room = limit > 0 ? limit - CountLetters(text) + to - from : INT_MAX;
	std::string kept;
	int letters = 0;
	while(!typed.empty() && letters < room) {
		char32_t letter = TakeCodePoint(typed);
		if(letter < ' ' || letter == 0x7f || (digits && (letter < '0' || letter > '9')))
			continue;
		AppendCodePoint(kept, letter);
		letters++;
	}
	Change(text.substr(0, FindLetter(text, from)) + kept + text.substr(FindLetter(text, to)), from + letters);
}

void InputField::Select(int from, int to)
{
	int letters = CountLetters(text);
	m_Anchor = std::clamp(from, 0, letters);
	m_Caret = std::clamp(to, 0, letters);
	Show();
}

std::string InputField::GetSelection() const
{
	size_t from = FindLetter(text, std::min(m_Caret, m_Anchor)), to = FindLetter(text, std::max(m_Caret, m_Anchor));
	return text.substr(from, to - from);
}

// --- Keys.

void InputField::Take(const input::Event &event)
{
	using input::Event;
	if(event.kind == Event::Composition) {
		m_Composed = event.text;
		Show();
	} else if(event.kind == Event::Text) {
		const bool isTyped = !IsCommand() || !m_Composed.empty(); // an input method has commands of its own
		m_Composed.clear();
		if(isTyped)
			Insert(event.text);
	} else if(event.kind == Event::KeyPress || (event.kind == Event::KeyRepeat && Key(event.code) != Key::Enter)) {
		if(m_Composed.empty()) // while a word is put together its keys belong to the input method
			TakeKey(Key(event.code));
	}
}

void InputField::TakeKey(Key key)
{
	bool selected = m_Caret != m_Anchor;
	switch(key) {
	case Key::Left:
		return MoveCaret(selected && !s_Shift ? std::min(m_Caret, m_Anchor) : m_Caret - 1);
	case Key::Right:
		return MoveCaret(selected && !s_Shift ? std::max(m_Caret, m_Anchor) : m_Caret + 1);
	case Key::Home:
	case Key::Up:
		return MoveCaret(0);
	case Key::End:
	case Key::Down:
		return MoveCaret(INT_MAX);
	case Key::Backspace:
	case Key::Delete:
		if(!selected)
			Select(m_Caret + (key == Key::Delete ? 1 : -1), m_Caret);
		return Insert("");
	case Key::Enter:
		// A button that takes the text goes, or its window does. While it stays one can go on typing: it may refuse.
		if(CanPress(confirm))
			confirm->Click();
		if(!CanPress(confirm))
			Leave();
		return;
	case Key::Escape:
		return Leave();
	default:
		if(IsCommand())
			TakeShortcut(key);
	}
}

void InputField::TakeShortcut(Key key)
{
	if(key == Key::A)
		Select(0, INT_MAX);
	if(key == Key::V)
		Insert(GetClipboard());
	if((key != Key::C && key != Key::X) || password || m_Caret == m_Anchor)
		return;
	SetClipboard(GetSelection());
	if(key == Key::X)
		Insert("");
}

void InputField::MoveCaret(int letter) { Select(s_Shift ? m_Anchor : letter, letter); }

// --- The pointer: a tap sets the caret, two select everything, a drag selects letters.

void InputField::OnPointerPress(PointerEvent &event)
{
	Control::OnPointerPress(event);
	if(HasFocus())
		MoveCaret(LetterAt(event.position));
}

void InputField::OnDrag(PointerEvent &event)
{
	if(HasFocus())
		Select(m_Anchor, LetterAt(event.position));
}

void InputField::OnPointerClick(PointerEvent &event)
{
	constexpr double kDoubleClick = 0.35;
	double now = World::Get().Clock.RealTime();
	if(!HasFocus()) {
		Focus();
		MoveCaret(LetterAt(event.position));
	} else if(m_ClickTime >= 0 && now - m_ClickTime < kDoubleClick)
		Select(0, INT_MAX);
	m_ClickTime = now;
}

// The letter whose beginning is nearest.
int InputField::LetterAt(Vec2 screenPoint) const
{
	if(!label)
		return m_Caret;
	float x = label->Layout().FromScreen(screenPoint).x - label->Layout().GetRect().x - LineStart();
	int letter = m_First, last = m_First + CountLetters(label->GetText());
	while(letter < last && x > (m_Edges[size_t(letter)] + m_Edges[size_t(letter) + 1]) / 2 - m_Edges[size_t(m_First)])
		letter++;
	return letter;
}

// --- What is seen.

// From the label's left end to the first letter shown.
float InputField::LineStart() const
{
	int last = m_First + CountLetters(label->GetText());
	float length = m_Edges[size_t(last)] - m_Edges[size_t(m_First)];
	return (label->Layout().GetWidth() - length) * label->GetAlignment().x;
}

void InputField::Show()
{
	m_MarkTime = World::Get().Clock.RealTime();
	if(hint)
		hint->GetObject().SetActive(text.empty() && m_Composed.empty());
	if(!label)
		return;
	std::string line = password ? std::string(size_t(CountLetters(text)), '*') : text;
	line.insert(FindLetter(line, m_Caret), m_Composed);
	m_Edges = MeasureLetters(line, label->GetStyle());

	// As many letters as fit, the caret among them, and no gap behind the last. At rest it shows its beginning.
	auto fits = [&](int from, int to) {
		return m_Edges[size_t(to)] - m_Edges[size_t(from)] <= label->Layout().GetWidth() * 1.0001f;
	};
	int letters = int(m_Edges.size()) - 1, caret = HasFocus() ? m_Caret + CountLetters(m_Composed) : 0;
	m_First = std::min(m_First, caret);
	while(m_First < caret && !fits(m_First, caret))
		m_First++;
	while(m_First > 0 && fits(m_First - 1, letters))
		m_First--;
	int last = m_First;
	while(last < letters && fits(m_First, last + 1))
		last++;
	size_t from = FindLetter(line, m_First);
	label->SetText(line.substr(from, FindLetter(line, last) - from));
	ShowMark();
}

void InputField::ShowMark()
{
	constexpr Color kSelection{0.3f, 0.62f, 0.95f, 0.45f};
	constexpr float kCaretWidth = 2;
	constexpr double kBlink = 0.5;
	if(!label || (!HasFocus() && !m_Mark))
		return;
	if(!m_Mark) {
		m_Mark = NewObject("Caret", &label->GetObject());
		m_Mark->Add<Image>()->SetTouchable(false);
	}
	int shown = m_First + CountLetters(label->GetText());
	auto place = [&](int letter) {
		return LineStart() + m_Edges[size_t(std::clamp(letter, m_First, shown))] - m_Edges[size_t(m_First)];
	};
	int composed = CountLetters(m_Composed);
	float from = place(composed ? m_Caret : std::min(m_Caret, m_Anchor));
	float to = place(composed ? m_Caret + composed : std::max(m_Caret, m_Anchor));
	bool isCaret = to <= from;
	bool blinksOn = int((World::Get().Clock.RealTime() - m_MarkTime) / kBlink) % 2 == 0;
	m_Mark->SetActive(HasFocus() && (!isCaret || blinksOn));
	m_Mark->Get<Image>()->SetColor(isCaret ? label->GetColor() : kSelection);

	LayoutRect &mark = *m_Mark->Layout();
	float height = label->GetStyle().size * Font::kLineHeight, row = label->GetAlignment().y;
	mark.SetAnchors({0, row}, {0, row});
	mark.SetPivot({0, row});
	mark.SetSizeDelta({isCaret ? kCaretWidth : to - from, height});
	mark.SetAnchoredPosition({from, 0});
	if(HasFocus())
		input::StartText(mark.GetScreenRect().Min(), mark.GetScreenRect().height);
}

COMPONENT_EXTENDS(InputField, Control, text, limit, digits, password, label, hint, confirm, change, done)

} // namespace engine
