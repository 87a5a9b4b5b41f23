#pragma once
// The elements that a countdown writes in every frame, each searched for once. A path is a literal, and is known by
// its address; "#" in it stands for a place, in two digits.

#include <map>

#include "core/kit/elements.h"

class KnownElements {
public:
	explicit KnownElements(Obj root) : m_Root(root) {}

	template<size_t Size>
	const Obj &operator()(const char (&path)[Size], int place = 0)
	{
		Obj &element = m_Found[{path, place}];
		if(!element) {
			std::string filled = path;
			if(const size_t mark = filled.find('#'); mark != filled.npos)
				filled.replace(mark, 1, Numbered(place));
			element = m_Root->Find(filled);
		}
		return element;
	}

private:
	Obj m_Root;
	std::map<std::pair<const void *, int>, Obj> m_Found;
};
