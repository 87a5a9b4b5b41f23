/*
 * Keeps the redraws that screens register at construction; Tell walks the open windows from the
 * top and runs all matching redraws of the first window that has one.
 */
#include "lobby/equipment/item_change.h"

#include "lobby/frame/lobby.h"

namespace {

struct Redraw {
	Changed What;
	std::string_view Window;
	void (*Run)();
};

std::vector<Redraw> &Redraws()
{
	// Made on first use, so that ItemChange constants of other files can register during static
	// initialization.
	static std::vector<Redraw> redraws;
	return redraws;
}

} // namespace

ItemChange::ItemChange(Changed what, const char *window, void (*redraw)()) { Redraws().push_back({what, window, redraw}); }

void ItemChange::Tell(Changed what)
{
	const std::vector<std::string> path = Lobby().WindowSegments();
	bool isTold = false;
	for(auto window = path.rbegin(); window != path.rend() && !isTold; ++window)
		for(const Redraw &redraw : Redraws())
			if(redraw.What == what && redraw.Window == *window) {
				redraw.Run();
				isTold = true;
			}
}
