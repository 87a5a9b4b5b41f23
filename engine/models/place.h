#pragma once
// Places on land and at the shore, put together from simple parts in a text file:
//
//     <model volume="box">
//         <box at="0 0" size="60 2.5 20" paint="concrete"/>
//         <house at="-12 4" size="14 6 9" roof="gable" paint="brick" windows="1" repeat="3" step="16 0 0"/>
//         <node name="MainF" at="0 8 0"> <gun name="Gun_152x1" calibre="152" barrels="1"/> </node>
//     </model>
//
// Every part takes at="x z" or "x y z", yaw, scale, paint (a name of the palette or a colour),
// and repeat with step="x y z" and turn. All that is no node becomes one mesh; the light of <lamp> and <gleam> another.

#include "engine/models/model.h"
#include "engine/models/part.h"

namespace engine {

// Finds the parts of another file, for <use model="..."/>.
using PartFinder = const Part *(*)(const std::string &name);

ModelNode BuildPlace(const Part &model, PartFinder find = nullptr);

// The palette that everything on land shares: concrete, brick, plaster, rust, steel, slate, tile, wood, sand ...
Color PaletteColour(const std::string &name, Color fallback);

} // namespace engine
