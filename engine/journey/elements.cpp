// What a journey's paths mean, and what a person sees of the elements that they name.

#include "engine/draw/camera.h"
#include "engine/journey/player.h"
#include "engine/core/world.h"
#include "engine/platform/platform.h"
#include "engine/draw/device.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"

namespace engine {

// Finds the object that a written path names and judges whether a person could see and touch it.
// FindShown splits the path, walks the active objects of the world and keeps the one that both
// FitsPath and IsShown accept. FitsPath compares names from the last one upwards through the
// parents, while IsShown weighs canvases, fading groups and the part left over by the screen and
// masks. TouchPoint aims at the middle of that same part.
std::string WithPlainSpaces(std::string text)
{
	constexpr std::string_view kJoining = "\u00a0";
	for(size_t at = 0; (at = text.find(kJoining, at)) != text.npos;)
		text.replace(at, kJoining.size(), " ");
	return text;
}

namespace {

std::vector<std::string_view> SplitPath(std::string_view path)
{
	std::vector<std::string_view> names;
	while(!path.empty()) {
		// A slash inside brackets belongs to the text: "Grid/[1/2]/Icon" gives "Grid", "[1/2]" and
		// "Icon". The names are views into the path, which must outlive them.
		size_t slash = path.find('/', path.starts_with('[') ? path.find(']') : 0);
		if(std::string_view name = path.substr(0, slash); !name.empty())
			names.push_back(name);
		path = slash == path.npos ? std::string_view() : path.substr(slash + 1);
	}
	return names;
}

bool FitsName(const Object &object, std::string_view name)
{
	if(!name.starts_with('[') || !name.ends_with(']'))
		return object.GetName() == name;
	// One text that contains the bracketed words is enough; a no-break space in it matches a plain
	// one in the path.
	for(const Handle<Text> &text : object.GetAllBelow<Text>())
		if(WithPlainSpaces(text->GetText()).find(name.substr(1, name.size() - 2)) != std::string::npos)
			return true;
	return false;
}

// Whether the names lead up from this object; "..." skips any number of objects.
bool FitsPath(const Object *object, const std::vector<std::string_view> &names, size_t count)
{
	// Must come before the test for null: a path that begins with a root has used up its names
	// just when the parents end.
	if(count == 0)
		return true;
	if(!object)
		return false;
	std::string_view name = names[count - 1];
	if(name == "..." || name == "…") {
		// Starts at the object itself, so "..." may also stand for nothing. For "List/.../Icon"
		// with a Row between, Row is tried as List and fails, then its parent fits.
		for(const Object *above = object; above; above = above->GetParent().get())
			if(FitsPath(above, names, count - 1))
				return true;
		return count == 1;
	}
	if(name.starts_with('[')) // the cheap half first
		return FitsPath(object->GetParent().get(), names, count - 1) && FitsName(*object, name);
	return FitsName(*object, name) && FitsPath(object->GetParent().get(), names, count - 1);
}

Rect ScreenRect()
{
	const Screen &screen = GetScreen();
	return {0, 0, float(screen.width), float(screen.height)};
}

// The part of an element that lies on the screen and in the scrolled views around it.
Rect VisiblePart(const Object &object)
{
	// Needs an object with a Layout; IsShown and TouchPoint check that first.
	Rect part = object.Layout()->GetScreenRect().Overlap(ScreenRect());
	for(const Object *at = &object; at; at = at->GetParent()) {
		// An object's own mask cuts its children, not itself.
		if(Handle<Mask> mask = at->Get<Mask>(); at != &object && mask && mask->IsEnabled() && at->Layout())
			part = part.Overlap(at->Layout()->GetScreenRect());
		if(Handle<Canvas> canvas = at->Get<Canvas>(); canvas && canvas->GetOrder() != 0)
			break; // lifted out of them
	}
	return part;
}

bool IsBehindCamera(const Object &object)
{
	// Without a main camera, or with nothing drawn below it, an object does not count as behind.
	Handle<Camera> camera = Camera::Main();
	const bool isDrawn = object.GetBelow<Renderer>();
	return camera && isDrawn && camera->WorldToScreen(object.GetPosition()).z < 0;
}

} // namespace

bool IsShown(const Object &object)
{
	if(!object.IsActive())
		return false;
	if(!object.Layout())
		return !IsBehindCamera(object);
	bool fades = true; // with the groups above it
	for(Obj above = const_cast<Object *>(&object); above; above = above->GetParent()) {
		Handle<Canvas> canvas = above->Get<Canvas>();
		Handle<CanvasGroup> group = above->Get<CanvasGroup>();
		if((canvas && !canvas->IsEnabled()) || (fades && group && group->IsEnabled() && group->GetAlpha() <= 0))
			return false;
		// Switched off after the group's own alpha was tested: a group that ignores its parents
		// can still hide the element, those above it cannot. Disabled canvases count all the way
		// up.
		fades = fades && !(group && group->IgnoresParents());
	}
	Rect part = VisiblePart(object);
	return part.width > 0 && part.height > 0;
}

Vec2 TouchPoint(const Object &object)
{
	// The middle of the visible part, not of the whole: a row with 40 units left in view is
	// touched 20 from the edge.
	if(object.Layout())
		return VisiblePart(object).Center();
	if(Handle<Camera> camera = Camera::Main())
		return Vec2(camera->WorldToScreen(object.GetPosition()));
	return ScreenRect().Center();
}

Obj FindShown(std::string_view path)
{
	std::vector<std::string_view> names = SplitPath(path);
	if(names.empty())
		throw JourneyFailed("the path is empty");
	Obj found;
	auto walk = [&](auto &&self, const Obj &object) -> void {
		if(!object->IsActive())
			return;
		if(FitsPath(object, names, names.size()) && IsShown(*object)) {
			if(found)
				throw JourneyFailed("two shown elements fit: '" + found->GetPath() + "' and '" + object->GetPath() + "'");
			found = object;
		}
		// The walk goes on after a match, since a second one must be reported.
		for(const Obj &child : object->Children())
			self(self, child);
	};
	for(const Obj &root : World::Get().AllRoots())
		walk(walk, root);
	return found;
}

} // namespace engine
