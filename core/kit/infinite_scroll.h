#pragma once
// A list that makes only as many rows as fit on the screen and a few more. A row that leaves
// at one end comes back at the other with its new number.

#include "core/game.h"
#include "engine/ui/scroll.h"
#include "engine/ui/text.h"

// One row: shows its number, counted from 1, and the size of the screen.
class Item : public Component {
public:
	static constexpr int kNoRow = -100;
	Handle<Text> m_Text;
	Handle<Image> m_Image;
	void UpdateItem(int count);
};

class InfiniteScroll : public Component {
public:
	enum class Direction { Vertical, Horizontal };

	Obj m_ItemBase; // what the rows are copies of
	int m_instantateItemCount = 9;
	float m_itemWidth = 1080;
	float m_itemHeight = 200;
	float gap = 10; // before, between and beside the rows
	Direction direction = Direction::Vertical;
	Handle<ScrollRect> scrollRect;
	std::vector<std::string> listData; // only its length counts
	float dragThresholdCM = 0.5f;

	void OnCreated() override { SetDragThreshold(); }
	void SetDragThreshold();
	void ListStart();
	void valueChange();

	std::vector<Obj> m_itemList; // in their order on the screen

private:
	bool IsVertical() const { return direction == Direction::Vertical; }
	float ItemScale() const { return IsVertical() ? m_itemHeight : m_itemWidth; }
	float ScrollPosition() const;
	void Place(Object &item, int row) const;
	void Show(Object &item, int row) const;

	float m_diffPreFramePosition = 0; // where the rows were last moved
	int m_currentItemNo = 0;          // of the first row object
};
