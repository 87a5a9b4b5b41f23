/*
 * Keeps one copy of each model as a child of a container, found again by its name, and moves the
 * pieces of flag sets between their set and a ship's mount. A set without children is the one in
 * use, so its pieces must go home before another set is hung.
 */
#include "lobby/ships/shown_models.h"

#include "core/kit/manager_bundle_data.h"
#include "core/models/model_library.h"

namespace {

constexpr Vec3 kPieceScale{1, 2, 1}; // flags are made for this pose

void JoinLayer(Object &object, int layer)
{
	object.Layer = layer;
	for(const Obj &child : object.Children())
		JoinLayer(*child, layer);
}

Obj Fetch(Object &container, const std::string &bundle, const std::string &name)
{
	if(Obj known = container.TryFind(name))
		return known;
	Obj original = Manager_BundleData::Instance()->GetGameObject(bundle, name);
	if(!original)
		return {};
	Obj copy = Clone(original, &container);
	// TryFind looks for this name the next time; without it the model would be cloned again.
	copy->SetName(name);
	copy->SetLocalPosition(kZero);
	JoinLayer(*copy, container.Layer);
	return copy;
}

void PutPiece(Object &piece, Object &place)
{
	piece.SetParent(&place, false);
	piece.SetLocalEuler({90, 0, 0});
	piece.SetLocalScale(kPieceScale);
}

// Its pieces are on the model.
Obj SetInUse(const Object &container)
{
	for(const Obj &set : container.Children())
		if(set->ChildCount() == 0)
			return set;
	return {};
}

} // namespace

Obj FetchShip(Object &container, const std::string &model)
{
	return model.empty() ? nullptr : Fetch(container, ShipBundleOf(model), model);
}

void HangFlags(Object &container, Object &mount, const std::string &name)
{
	if(const Obj worn = SetInUse(container)) {
		if(worn->GetName() == name)
			return;
		for(const Obj &point : mount.Children())
			if(Obj piece = point->GetChild(0))
				PutPiece(*piece, *worn);
		worn->SetActive(false);
	}

	const Obj set = name.empty() ? nullptr : Fetch(container, "object_signalflag", name);
	if(!set)
		return;
	set->SetActive(true);
	// A copy of the list, since PutPiece takes the pieces out of the set while the loop runs;
	// index 0 goes to Pos1.
	const std::vector<Obj> pieces = set->Children();
	for(size_t i = 0; i < pieces.size(); i++) {
		const Obj point = mount.Find("Pos" + std::to_string(i + 1));
		point->SetLocalScale(kOne);
		PutPiece(*pieces[i], *point);
	}
	mount.SetActive(true);
}
