// Without playing: all that a layout names, and all that the code asks for by a literal name, exists.

#include <filesystem>
#include <set>

#include <gtest/gtest.h>

#include "core/game.h"
#include "core/texts/text_components.h"
#include "core/texts/texts.h"
#include "engine/data/json.h"
#include "engine/tree/tree.h"
#include "engine/ui/listeners.h"
#include "engine/ui/picture.h"
#include "tests/content/delivered.h"

namespace {

// The field of a component, when it is a text; "" otherwise.
std::string TextField(Component &component, std::string_view name)
{
	// Types without any fields have a null table, so that is checked before the search.
	const Field *field = component.GetType().fields ? component.GetType().fields->Find(name) : nullptr;
	// The cast below holds only for a text; a field of the same name but another kind has to stop
	// here.
	if(!field || field->type().kind != ValueKind::Text)
		return "";
	return *static_cast<const std::string *>(field->In(&component));
}

// What a control hands to the handlers of that field.
Argument ValueOfControl(const std::string &control, std::string_view field)
{
	// Comes before the controls, because a row's cell is handed over whatever the type of the
	// component.
	if(field == "fill")
		return CellOfRow();
	if(control == "Slider")
		return 0.f;
	if(control == "Toggle")
		return false;
	if(control == "Dropdown")
		return 0;
	if(control == "InputField")
		return std::string();
	return {};
}

// Tries the same four fields on whatever component comes, as TextField gives "" for one that it
// lacks. The type's name picks the argument: the "change" of a Slider is checked with a float,
// that of a Toggle with a bool.
void CheckHandlersOf(Component &component)
{
	for(const char *field : {"click", "change", "done", "fill"})
		for(const HandlerFault &fault :
		    CheckHandlers(TextField(component, field), component.GetObject(), ValueOfControl(component.GetType().name, field)))
			ADD_FAILURE() << component.GetObject().GetPath() << ": " << fault.handler << " " << fault.what;
}

// Sounds and links are looked up while a tree is built, and logged when they are missing.
int CheckTree(Object &root)
{
	const std::vector<Handle<Component>> components = root.GetAllBelow<Component>(true);
	for(const Handle<Component> &component : components) {
		CheckHandlersOf(*component);
		// Only a text with a slash is taken for a path. The sprite found is dropped, as a miss
		// shows in the error count that Names compares.
		for(const char *field : {"sprite", "pressed", "disabled"})
			if(const std::string path = TextField(*component, field); path.find('/') != path.npos)
				FindSprite(path);
	}
	// Refreshing makes each component look up its key; again only the count of errors tells of a
	// miss.
	for(const auto &key : root.GetAllBelow<Orvendale::LocalizationText>(true))
		key->LocalizationRefresh();
	for(const auto &key : root.GetAllBelow<Orvendale::UI_OpeningLocalizedKey>(true))
		key->SetText();
	return int(components.size());
}

// Makes slips count as errors while a test runs and fails it at the end if the count has grown.
// That is why the lookups in these tests have no expectations of their own.
class Names : public ::testing::Test {
protected:
	Names() { SetSlipsAreErrors(true); }
	~Names() override
	{
		SetSlipsAreErrors(false);
		EXPECT_EQ(ErrorCount(), errors) << "the log above names them";
	}
	Delivered delivered;
	// Stands after delivered, so that errors logged while the tables load are already in the
	// starting count. Both are ready before the constructor's body makes slips into errors.
	const int errors = ErrorCount();
};

} // namespace

TEST_F(Names, OfAllScenesLeadSomewhere)
{
	int seen = 0;
	for(const std::string &scene : ListScenes()) {
		if(scene.starts_with("Gallery") || scene == "Managers")
			continue;
		World world;
		world.LoadScene(scene);
		world.Frame();
		for(const Obj &root : world.AllRoots())
			seen += CheckTree(*root);
	}
	// Without any scene the loop would pass and have checked nothing.
	EXPECT_GT(seen, 0);
}

TEST_F(Names, ThatTheCodeSpellsOutLeadSomewhere)
{
	namespace fs = std::filesystem;
	// Each whole literal that stands first in a call of that name.
	auto literals = [](const std::string &code, const std::string &call) {
		std::set<std::string> found;
		for(size_t at = 0; (at = code.find(call + "(\"", at)) != code.npos;) {
			// For FindSprite("a/b") this skips ten letters, the bracket and the quote, and lands
			// on the a.
			at += call.size() + 2;
			const size_t end = code.find('"', at);
			// A literal that is only the beginning of a longer expression, as in FindSprite("a/" +
			// name), is followed by neither sign and left out, since half a path can't be looked
			// up.
			if(code[end + 1] == ')' || code[end + 1] == ',')
				found.insert(code.substr(at, end - at));
		}
		return found;
	};
	int seen = 0;
	for(const char *folder : {"backend", "battle", "core", "facilities", "lobby", "modes", "story"}) {
		std::error_code missing;
		// Given an error code, the iterator of a folder that can't be opened is simply at its end
		// and doesn't throw.
		for(const auto &entry : fs::recursive_directory_iterator(fs::path(ContentFolder()).parent_path() / folder, missing)) {
			if(entry.path().extension() != ".cpp")
				continue;
			const std::string code = ReadFile(entry.path());
			// The sign before AlarmPopup limits the search to calls on an object, and keeps out
			// longer names that end the same way.
			for(const char *call : {"LocalizationText", ">AlarmPopup", ".AlarmPopup"})
				for(const std::string &key : literals(code, call)) {
					LocalizationText(key);
					seen++;
				}
			for(const std::string &path : literals(code, "FindSprite"))
				if(path.find('/') != path.npos)
					FindSprite(path);
		}
	}
	EXPECT_GT(seen, 0);
}
