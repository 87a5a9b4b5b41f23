#pragma once
// Scenes, screens, templates and models are object trees in XML files:
//
//     <o name="Mail" into="MainScene/Manager_UI" order="40" active="false">
//       <Canvas/> <MailBox capacity="50"/>
//       <o name="Close"> <Button click="Manager_UI.BackButton"/> <Image sprite="ui_general/Close"/> </o>
//       <o repeat="20" name="{i:000}" use="card/mail" row="{i}"/>
//     </o>
//
// `o` is an object, every other element a component with its fields as attributes ("capacity"
// is the field Capacity, capacity or m_Capacity). Lists are parted by ";". A record or a list of
// records is written as elements inside the component, named like the field.
//
// Objects: name, active, tag, layer, order, position, rotation, scale, and the edges of an
// interface element (ui/layout_rect.h). `into` says where a file's object hangs: scene, then
// path; `order` sorts it among its siblings, where what has none counts as 0. A file with
// several roots wraps them in <tree into="...">. Components beside them go to the object that the
// file hangs on, or give new values to those that it has: so a screen adds itself to its frame.
//
// `repeat="20"` makes that many, with {i} counting from 0 ("{i+1:00}" adds and pads; `count="j"`
// names the counter, for repeats inside repeats).
//
// `use="card/mail"` puts a shared card there, the file content/card/mail.xml:
//     <card row="0"> <o> ... {row} ... <slot/> </o> </card>
// Attributes of <card> are parameters with their defaults; other attributes beside `use` go to
// the card's object. Elements inside go into its <slot/>, else to its end; components that it has
// already take the new values, and <at path="Top/Close"> reaches the objects inside.
//
// Links to other objects are paths: below the object itself, else below the nearest one above
// from which the path leads on, else from a root. "." is the object itself.

#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/object.h"

namespace engine {

using TreeParameters = std::vector<std::pair<std::string, std::string>>;

// Fills the active scene from all files that hang in it. The world does this when it loads a scene.
void FillScene(const std::string &scene);
// One copy of a card: its root object, complete and awake; none, and a logged error, if the file has a fault.
Obj BuildCard(std::string_view card, Object *parent = nullptr, const TreeParameters &parameters = {});
// Writes what stands inside a card's object, and inside those that it uses in turn, onto one that exists and still
// sleeps, as a model that is being built. That one keeps its own name and place.
void ApplyCard(std::string_view card, Object &object);
// One copy from a text; the source is for messages.
Obj BuildTree(std::string_view xml, Object *parent = nullptr, std::string_view source = "text");
// Every scene that a file hangs in.
std::vector<std::string> ListScenes();

} // namespace engine
