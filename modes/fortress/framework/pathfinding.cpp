/*
 * Finds the cheapest ways over a map of edges with one shared search. Search notes the predecessor
 * and the cost so far of the cells it reaches, and WayBack follows the predecessors from the goal
 * to the origin, hence the backward order of paths. The two algorithms differ just in whether the
 * queue's priority also counts the distance still to go.
 */
#include "modes/fortress/framework/pathfinding.h"

namespace Hexmarch {
namespace {

struct Reached {
	Cell *from;
	float cost;
};
using Visited = std::unordered_map<Cell *, Reached>;

enum class Guided { No, ByDistance };

// It ends at the destination; without one it reaches all that it can.
Visited Search(const Edges &edges, Cell *origin, Cell *destination, Guided guided)
{
	Visited visited{{origin, {nullptr, 0}}};
	HeapPriorityQueue<Cell *> queue;
	queue.Enqueue(origin, 0);
	while(queue.Count() > 0) {
		Cell *const current = queue.Dequeue();
		// Not when it is first found: a cheaper way to it may still be waiting in the queue.
		if(current == destination)
			break;
		const auto exits = edges.find(current);
		if(exits == edges.end())
			continue;
		for(const auto &[next, step] : exits->second) {
			const float cost = visited[current].cost + step;
			if(const auto known = visited.find(next); known != visited.end() && known->second.cost <= cost)
				continue;
			visited[next] = {current, cost};
			// A cell found again at less cost is queued once more, and its older entry then finds
			// nothing to improve. ByDistance needs a destination.
			queue.Enqueue(next, cost + (guided == Guided::ByDistance ? float(destination->GetDistance(*next)) : 0));
		}
	}
	return visited;
}

CellList WayBack(const Visited &visited, Cell *origin, Cell *from)
{
	CellList path;
	// A cell that wasn't reached gives an empty path, as the origin does.
	for(Cell *cell = from; cell != origin && visited.contains(cell); cell = visited.at(cell).from)
		path.push_back(cell);
	return path;
}

} // namespace

Paths DijkstraPathfinding::findAllPaths(const Edges &edges, Cell *originNode)
{
	const Visited visited = Search(edges, originNode, nullptr, Guided::No);
	Paths paths;
	for(const auto &[cell, reached] : visited)
		paths[cell] = WayBack(visited, originNode, cell);
	return paths;
}

CellList DijkstraPathfinding::FindPath(const Edges &edges, Cell *originNode, Cell *destinationNode)
{
	return WayBack(Search(edges, originNode, destinationNode, Guided::No), originNode, destinationNode);
}

CellList AStarPathfinding::FindPath(const Edges &edges, Cell *originNode, Cell *destinationNode)
{
	return WayBack(Search(edges, originNode, destinationNode, Guided::ByDistance), originNode, destinationNode);
}

float PathCost(const CellList &path)
{
	float cost = 0;
	for(const Cell *cell : path)
		cost += cell->MovementCost;
	return cost;
}

} // namespace Hexmarch
