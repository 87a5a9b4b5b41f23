// Stands on the picture behind a whole screen. That keeps the size which the layout gives it, and where
// its parent is larger, as in a very wide window, it grows undistorted until it fills it.

#include "engine/core/object.h"
#include "engine/core/type.h"
#include "engine/ui/layout_rect.h"

namespace engine {

class Backdrop : public Component {
public:
	void OnCreated() override { m_Size = GetObject().Layout()->GetSize(); }

	void OnLateStep() override
	{
		LayoutRect &layout = *GetObject().Layout();
		const Vec2 place = GetObject().GetParent()->Layout()->GetSize();
		const Vec2 size = m_Size * std::max({1.f, place.x / m_Size.x, place.y / m_Size.y});
		if(size != layout.GetSize())
			layout.SetSize(size);
	}

private:
	Vec2 m_Size{1};
};

COMPONENT(Backdrop)

} // namespace engine
