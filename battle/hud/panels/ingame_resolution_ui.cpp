/*
 * Reads the scale and size from the component's own object whenever they are asked for.
 */
#include "battle/hud/panels/ingame_resolution_ui.h"

#include "engine/ui/layout_rect.h"

COMPONENT(IngameResolutionUI)

Vec3 IngameResolutionUI::GetScale() const { return GetObject().GetLocalScale(); }
Vec2 IngameResolutionUI::GetResolution() const { return GetObject().Layout()->GetSize(); }
