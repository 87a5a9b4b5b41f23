/*
 * Walks a value by its type description and gives it shared records of its own at each level, so
 * that a plain copy no longer leans on its origin.
 */
#include "engine/data/copy.h"

namespace engine {

void SeparateRecords(const ValueType &type, void *value)
{
	switch(type.kind) {
	case ValueKind::Record:
		for(const Field &field : type.record().fields)
			SeparateRecords(field.type(), field.In(value));
		break;
	case ValueKind::Shared:
		// Separating comes first, so that the descent works on the new target; a null target ends
		// it.
		type.separate(value);
		if(void *target = type.target(value))
			SeparateRecords(type.element(), target);
		break;
	case ValueKind::List:
	case ValueKind::Map: {
		// Elements of other kinds are left alone, which spares a long list of numbers the walk.
		ValueKind element = type.element().kind;
		if(element != ValueKind::Record && element != ValueKind::Shared && element != ValueKind::List &&
		   element != ValueKind::Map)
			break;
		for(size_t i = 0, count = type.count(value); i < count; ++i)
			SeparateRecords(type.element(), type.at(value, i));
		break;
	}
	default:
		break;
	}
}

} // namespace engine
