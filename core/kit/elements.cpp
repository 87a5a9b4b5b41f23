/*
 * Small helpers that find an element by its path below a root and change one thing about it, such
 * as its text, picture or fill. Each call looks the element up anew and no state is kept here.
 * Choose works on a handle that its caller owns, so one helper serves separate selections.
 */
#include "core/kit/elements.h"

#include "core/kit/manager_audio.h"
#include "core/kit/manager_bundle_data.h"
#include "engine/data/format.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text.h"

void Show(const Obj &root, std::string_view path, bool shown) { root->Find(path)->SetActive(shown); }

void SetText(const Obj &root, std::string_view path, std::string text) { root->Find<Text>(path)->SetText(std::move(text)); }

void SetText(const Obj &root, std::string_view path, std::string text, Color color)
{
	const Handle<Text> label = root->Find<Text>(path);
	label->SetText(std::move(text));
	label->SetColor(color);
}

void SetPicture(const Obj &root, std::string_view path, const std::string &bundle, const std::string &name)
{
	root->Find<Image>(path)->SetSprite(Manager_BundleData::Instance()->GetImage(bundle, name));
}

void SetColor(const Obj &root, std::string_view path, Color color) { root->Find<Graphic>(path)->SetColor(color); }

void SetFill(const Obj &root, std::string_view path, float amount) { root->Find<Image>(path)->SetFill(amount); }

// The casts keep the fraction that an int division would drop: 3 of 12 fills 0.25.
void SetFill(const Obj &root, std::string_view path, int part, int whole)
{
	SetFill(root, path, whole == 0 ? 0 : float(part) / float(whole));
}

std::string Numbered(int place) { return Format(place, "00"); }

// Leading zeros do no harm, "07" gives 7, but a name that does not begin with a number gives 0,
// just as "00" does.
int NumberOf(const Obj &element) { return std::atoi(element->GetName().c_str()); }

// Counts up from "00" until a name is missing, so a gap in the numbering ends the walk and marks
// behind it stay as they were.
void ShowMarks(const Obj &root, std::string_view path, int count)
{
	const Obj group = root->Find(path);
	for(int i = 0; Obj mark = group->TryFind(Numbered(i)); i++)
		mark->SetActive(i < count);
}

bool Choose(Obj &chosen, Obj target)
{
	if(chosen == target)
		return false;
	// The old mark must go before the handle is overwritten, since nothing else remembers which
	// element bore it.
	if(chosen)
		Show(chosen, "Image_isSelect", false);
	chosen = target;
	if(chosen)
		Show(chosen, "Image_isSelect");
	return true;
}

void ShowFaces(const Obj &group, bool isActive)
{
	Show(group, "Image_Active", isActive);
	Show(group, "Image_Inactive", !isActive);
}

std::string OutOf(int part, int whole) { return Format(part, "n0") + " / " + Format(whole, "n0"); }

void PlaySound(std::string_view name)
{
	if(const Handle<Manager_Audio> &audio = Manager_Audio::Instance())
		audio->SoundOneShot(name);
}
