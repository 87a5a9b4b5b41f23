#pragma once
// What can be pressed, switched, pulled and typed into.

#include <string>
#include <vector>

#include "engine/input/input.h"
#include "engine/ui/graphic.h"
#include "engine/ui/listeners.h"
#include "engine/ui/pointer.h"

namespace engine {

class Text;

// The common part: a control that is not interactable, itself or by a group above it, doesn't
// answer. Its image shows the state, by a picture of its own or by a tint, and lights up under the
// mouse; the image's colour stays.
class Control : public Component {
public:
	bool IsInteractable() const; // also by the groups above
	void SetInteractable(bool value);
	bool IsPressed() const { return m_Pressed; }

	// What is bound at run time; the layout's own handlers stay.
	void AddListener(Listener listener) { m_Listeners.Add(std::move(listener)); }
	void RemoveAllListeners() { m_Listeners.Clear(); }

	void OnAttached() override;
	void OnDisabled() override;
	void OnPointerPress(PointerEvent &event) override;
	void OnPointerEnter(PointerEvent &event) override;
	void OnPointerLeave(PointerEvent &event) override;
	void OnPointerRelease(PointerEvent &event) override;

protected:
	RECORD_ACCESS;
	void Run(const std::string &handlers, const Argument &value) { m_Listeners.Run(handlers, *this, value); }

	bool interactable = true;
	std::string pressed, disabled; // pictures for these states, "bundle/name"

private:
	friend class Interface;
	void ShowState(bool byGroups);
	void SetState(bool isPressed, bool isHovered);

	Listeners m_Listeners;
	bool m_Pressed = false, m_Hovered = false;
	bool m_AllowedByGroups = true;
};

class Button : public Control {
public:
	// As a tap does, whether it can be touched or not.
	void Click();
	void OnPointerClick(PointerEvent &event) override;

private:
	RECORD_ACCESS;
	std::string click; // handlers
};

class Toggle : public Control {
public:
	void SetOn(bool value); // a real change calls the listeners
	void OnCreated() override;
	void OnPointerClick(PointerEvent &event) override;

private:
	RECORD_ACCESS;
	void ShowMark();
	bool on = false;
	Obj mark; // shown while it is on
	std::string change;
};

// Every real change of the value calls the listeners, from code too, and so does a limit that pushes it.
class Slider : public Control {
public:
	float GetValue() const { return value; }
	void SetValue(float wanted);
	float GetMin() const { return min; }
	float GetMax() const { return max; }
	void SetMin(float limit);
	void SetMax(float limit);
	float GetFraction() const { return InverseLerp(min, max, value); }

	void OnCreated() override;
	void OnPointerPress(PointerEvent &event) override;
	void OnDrag(PointerEvent &event) override;

private:
	RECORD_ACCESS;
	void ShowValue();
	void Follow(Vec2 position);
	float value = 0, min = 0, max = 1;
	bool whole = false;
	bool vertical = false;
	Obj bar;    // an image that is filled, or an element that is stretched
	Obj handle; // moves along
	std::string change;
	Vec2 m_Grip{0}; // from the handle's middle to where a finger took it
};

class Dropdown : public Control {
public:
	int GetValue() const { return value; }
	void SetValue(int index);
	bool IsOpen() const { return bool(m_List); }
	void Open();
	void Close();
	void OnCreated() override;
	void OnDisabled() override;
	void OnPointerClick(PointerEvent &event) override;

private:
	RECORD_ACCESS;
	void ShowChoice();
	void AddFrame(Vec2 place, Vec2 view);
	void AddRow(Object &rows, int index, Vec2 place);
	int value = 0;
	std::vector<std::string> options;
	Handle<Text> caption;
	std::string change;
	Obj m_List;
};

// One line of text that the player types. On its label lie the caret, the selection and what
// an input method is still putting together. Letters are counted from 0.
class InputField : public Control {
public:
	const std::string &GetText() const { return text; }
	void SetText(std::string value);
	bool HasFocus() const;
	void Focus();
	void Leave(); // ends typing and calls the `done` handlers
	// The caret comes to stand at `to`.
	void Select(int from, int to);
	std::string GetSelection() const;

	void Take(const input::Event &event); // a key or letters, while it has the focus
	void OnCreated() override;
	void OnDisabled() override;
	void OnStep() override;
	void OnPointerPress(PointerEvent &event) override;
	void OnPointerClick(PointerEvent &event) override;
	void OnDrag(PointerEvent &event) override;

private:
	RECORD_ACCESS;
	void TakeKey(Key key);
	void TakeShortcut(Key key);
	void MoveCaret(int letter);
	void Insert(std::string_view typed);
	void Change(std::string value, int caret);
	int LetterAt(Vec2 screenPoint) const;
	float LineStart() const;
	void Show();
	void ShowMark();

	std::string text;
	int limit = 0; // letters; 0: any number
	bool digits = false;
	bool password = false;
	Handle<Text> label, hint; // the hint shows while there is no text
	Handle<Button> confirm;   // what Return presses
	std::string change, done;

	int m_Caret = 0, m_Anchor = 0; // the selection lies between them
	std::string m_Composed;
	int m_First = 0;            // the first letter that is shown: a long text is moved past the caret
	std::vector<float> m_Edges; // of the letters, from the text's beginning
	Obj m_Mark;                 // the caret, or the field behind the selection
	double m_MarkTime = 0;      // since when it has stood there
	double m_ClickTime = -1;
};

} // namespace engine
