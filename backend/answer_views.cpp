/*
 * Keeps the lists of functions that screens and sign-in steps register, and runs them when an
 * answer or a sign-in calls for it. Constructing one of the small classes adds a plain function
 * pointer to the list for its type; the static Run and Any methods go through these lists later. A
 * refresh stops at the first target, by order, whose word fits the name, while views, redraws and
 * steps all run.
 */
#include "backend/answer_views.h"

#include <map>

#include "engine/core/world.h"

namespace {

// Filled while the program starts, whatever the order of its files.
template<class T>
T &Registered()
{
	static T entries;
	return entries;
}
using Targets = std::multimap<int, std::pair<std::string_view, RefreshTarget::Refresh>>;
using Views = std::vector<ReceivedView::Show>;
using Reasons = std::vector<RecordsApart::Holds>;
// Types of their own, not aliases: Step and Show are both void (*)(), so two aliases would name
// the same vector and Registered would hand out one shared list.
struct Steps : std::vector<RecordsReadStep::Step> {};
struct Redraws : std::vector<TrueRecordsView::Show> {};

} // namespace

RefreshTarget::RefreshTarget(int order, const char *word, Refresh refresh)
{
	Registered<Targets>().emplace(order, std::pair(word, refresh));
}

void RefreshTarget::Run(const std::string &name)
{
	for(const auto &[order, target] : Registered<Targets>())
		if(name.find(target.first) != std::string::npos)
			return Guarded("the refresh of a screen", [&] { target.second(name); });
}

ReceivedView::ReceivedView(Show show) { Registered<Views>().push_back(show); }

void ReceivedView::Run(const ReceivedItems &items, const std::string &target)
{
	for(Show show : Registered<Views>())
		Guarded("showing what was received", [&] { show(items, target); });
}

TrueRecordsView::TrueRecordsView(Show show) { Registered<Redraws>().push_back(show); }

void TrueRecordsView::Run()
{
	for(Show show : Registered<Redraws>())
		Guarded("showing the true records", show);
}

RecordsApart::RecordsApart(Holds holds) { Registered<Reasons>().push_back(holds); }

bool RecordsApart::Any()
{
	return std::any_of(Registered<Reasons>().begin(), Registered<Reasons>().end(), [](Holds holds) { return holds(); });
}

RecordsReadStep::RecordsReadStep(Step step) { Registered<Steps>().push_back(step); }

void RecordsReadStep::Run()
{
	for(Step step : Registered<Steps>())
		Guarded("a step of the sign-in", step);
}
