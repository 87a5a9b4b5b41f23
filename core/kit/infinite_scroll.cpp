/*
 * Shows a long list with a fixed set of row objects. ListStart sizes the content for all rows,
 * makes the objects and listens to the scroll rect; valueChange then carries objects from one end
 * of m_itemList to the other. m_currentItemNo and m_diffPreFramePosition belong together and must
 * move in step, one row for each step of distance. The template, the scroll rect and listData have
 * to be set before ListStart.
 */
#include "core/kit/infinite_scroll.h"

#include "engine/draw/device.h"

COMPONENT(Item, m_Text, m_Image)
RECORD_ENUM(InfiniteScroll::Direction, Vertical, Horizontal)
COMPONENT(InfiniteScroll, m_ItemBase, m_instantateItemCount, m_itemWidth, m_itemHeight, gap, direction, scrollRect, listData,
          dragThresholdCM)

void Item::UpdateItem(int count)
{
	bool isShown = count != kNoRow;
	if(Handle<Image> own = Get<Image>())
		own->SetEnabled(isShown);
	if(m_Text) {
		m_Text->GetObject().SetActive(isShown);
		if(isShown)
			m_Text->SetText(std::to_string(count + 1) + " - " + std::to_string(GetScreen().width) + " x " +
			                std::to_string(GetScreen().height));
	}
	if(m_Image)
		m_Image->GetObject().SetActive(isShown);
}

// An inch has 2.54 cm: 0.5 cm at 254 dpi gives 50 pixels.
void InfiniteScroll::SetDragThreshold() { engine::SetDragThreshold(int(dragThresholdCM * GetScreen().dpi / 2.54f)); }

// The sign is turned for vertical lists so that the value falls as the list scrolls forward,
// whichever way it runs.
float InfiniteScroll::ScrollPosition() const
{
	Vec2 position = GetObject().Layout()->GetAnchoredPosition();
	return IsVertical() ? -position.y : position.x;
}

void InfiniteScroll::Place(Object &item, int row) const
{
	// With rows of 200 and a gap of 10, row 2 begins at 10 + 210 * 2 = 430.
	float offset = gap + (ItemScale() + gap) * float(row);
	item.Layout()->SetAnchoredPosition(IsVertical() ? Vec2(gap, -offset) : Vec2(offset, -gap));
}

void InfiniteScroll::Show(Object &item, int row) const
{
	bool exists = row >= 0 && row < int(listData.size());
	item.Get<Item>()->UpdateItem(exists ? row : Item::kNoRow);
}

void InfiniteScroll::ListStart()
{
	const int rows = int(listData.size());
	const Screen &screen = GetScreen();
	m_instantateItemCount =
	        rows < m_instantateItemCount ? rows : int(float(IsVertical() ? screen.height : screen.width) / ItemScale()) + 3;

	LayoutRect &content = *GetObject().Layout();
	scrollRect->SetDirections(!IsVertical(), IsVertical());
	scrollRect->SetContent(&content);
	float along = gap + (ItemScale() + gap) * float(rows), across = (IsVertical() ? m_itemWidth : m_itemHeight) + 2 * gap;
	content.SetSize(IsVertical() ? Vec2(across, along) : Vec2(along, across));
	scrollRect->AddListener({this, [this] { valueChange(); }});
	Log(std::to_string(rows));

	m_ItemBase->SetActive(false);
	for(int i = 0; i < m_instantateItemCount; ++i) {
		Obj item = Clone(m_ItemBase, &GetObject());
		item->SetName(std::to_string(i));
		item->Layout()->SetSizeDelta({m_itemWidth - (IsVertical() ? 2 * gap : 0), m_itemHeight});
		Place(*item, i);
		m_itemList.push_back(item);
		item->SetActive(true);
		Show(*item, i);
	}
}

void InfiniteScroll::valueChange()
{
	if(m_itemList.empty())
		return;
	const float step = ItemScale() + gap;
	// An object moves once the content is more than two steps on, at a step of 210 below -420, so
	// a spare row stays in front. It is a loop because one call may cross several steps.
	while(ScrollPosition() - m_diffPreFramePosition < -2 * step) {
		m_diffPreFramePosition -= step;
		std::rotate(m_itemList.begin(), m_itemList.begin() + 1, m_itemList.end());
		// With 12 objects and row 0 in front, the object becomes row 12, and only then does the
		// front count as row 1.
		int row = m_instantateItemCount + m_currentItemNo++;
		Place(*m_itemList.back(), row);
		Show(*m_itemList.back(), row);
	}
	// Pulling the list back beyond its start brings up row -1, which Show leaves blank.
	while(ScrollPosition() - m_diffPreFramePosition > 0) {
		m_diffPreFramePosition += step;
		std::rotate(m_itemList.begin(), m_itemList.end() - 1, m_itemList.end());
		--m_currentItemNo;
		Place(*m_itemList.front(), m_currentItemNo);
		Show(*m_itemList.front(), m_currentItemNo);
	}
}
