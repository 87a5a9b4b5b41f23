#pragma once
// Cheapest paths over a map of edges, which a unit builds from its own rules. A path begins with its destination
// and leads back towards the origin, which is not part of it.

#include <unordered_map>

#include "modes/fortress/framework/cell.h"

namespace Hexmarch {

// For each cell the neighbours that may be entered from it, in order, and what entering them costs.
using Edges = std::unordered_map<Cell *, std::vector<std::pair<Cell *, float>>>;
using Paths = std::unordered_map<Cell *, CellList>;

// The standard heap leaves open how it settles ties. This one doesn't, so that units take the same paths everywhere.
template<class T>
class HeapPriorityQueue {
public:
	int Count() const { return int(_queue.size()); }

	void Enqueue(T item, float priority)
	{
		_queue.push_back({item, priority});
		for(size_t i = _queue.size() - 1; i > 0 && _queue[i].Priority < _queue[(i - 1) / 2].Priority; i = (i - 1) / 2)
			std::swap(_queue[i], _queue[(i - 1) / 2]);
	}

	T Dequeue()
	{
		const T lowest = _queue.front().Item;
		_queue.front() = _queue.back();
		_queue.pop_back();
		for(size_t i = 0, child = 1; child < _queue.size(); i = child, child = 2 * i + 1) {
			if(child + 1 < _queue.size() && _queue[child + 1].Priority < _queue[child].Priority)
				child++;
			if(_queue[i].Priority <= _queue[child].Priority)
				break;
			std::swap(_queue[i], _queue[child]);
		}
		return lowest;
	}

private:
	struct PriorityQueueNode {
		T Item;
		float Priority;
	};
	std::vector<PriorityQueueNode> _queue;
};

struct DijkstraPathfinding {
	static Paths findAllPaths(const Edges &edges, Cell *originNode);                       // the origin too, with an empty path
	static CellList FindPath(const Edges &edges, Cell *originNode, Cell *destinationNode); // empty when there is none
};

struct AStarPathfinding {
	static CellList FindPath(const Edges &edges, Cell *originNode, Cell *destinationNode); // empty when there is none
};

float PathCost(const CellList &path);

} // namespace Hexmarch
