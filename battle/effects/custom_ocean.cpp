/*
 * Each camera's draw runs OnAboutToDraw, which rewrites the water material's numbers from the main
 * camera's height and, at high quality, first renders a mirrored image into one framebuffer shared
 * by all viewing cameras. None of this happens before Start has found the renderer, chosen a
 * material and set m_IsInit. SetSea may come earlier or later, and repeats the choice of material
 * only in the second case. The values go to the renderer's shared material, so the mirror image is
 * taken off it when it is no longer wanted.
 */
#include "battle/effects/custom_ocean.h"

#include "backend/manager_playfab.h"
#include "engine/core/layers.h"
#include "engine/draw/camera.h"

COMPONENT(Custom_Ocean, DevMode, textureSize, basicColor, clipPlaneOffset, reflectLayers, camMaxHeight, bigNorStr, smallNorStr,
          distNorStr, rimPowerMax, rimPowerMin, foamPower)

namespace {

constexpr int kHighQuality = 2; // of the option: heavy materials and a mirror image

bool IsHighQuality()
{
	const Handle<Manager_Playfab> &player = Manager_Playfab::Instance();
	return player && player->OptionData.GraphicQuality >= kHighQuality;
}

} // namespace

void Custom_Ocean::OnFirstRun() { StartRoutine(Start()); }

Routine Custom_Ocean::Start()
{
	wave = Get<Renderer>();
	wave->announced = true;
	if(!DevMode) {
		co_await NextFrame();
		// The folder chosen in TakeMaterial depends on the graphics option, so the choice waits
		// until the options are complete.
		co_await Until([] { return Manager_Playfab::Instance() && Manager_Playfab::Instance()->m_OptionDataComplete; });
		const std::string &scene = World::Get().ActiveScene().GetName();
		// An empty name becomes that of the scene's own material, so that its heavy or light
		// counterpart can be looked up. A name given through SetSea during the wait is kept.
		if(scene != "MainScene" && scene != "Dictionary_Test")
			m_Sea = m_Sea.empty() ? wave->GetSharedMaterial()->name : m_Sea;
	}
	TakeMaterial();
	m_IsInit = true;
}

void Custom_Ocean::SetSea(std::string name)
{
	m_Sea = std::move(name);
	if(!m_IsInit)
		return;
	// This must come before the change of material: afterwards wave would lead to the new one, and
	// the old one would keep the image.
	DropMirror();
	TakeMaterial();
}

void Custom_Ocean::TakeMaterial()
{
	const std::string folder = IsHighQuality() ? "Ocean/Materials/Heavy/" : "Ocean/Materials/Light/";
	// Without such a material the scene's own stays.
	if(Ref<Material> material = m_Sea.empty() ? nullptr : Material::Find(folder + m_Sea))
		wave->SetSharedMaterial(material);
	Material &material = *wave->GetSharedMaterial();
	material.SetNumber("_Normal_Str_Big", bigNorStr);
	material.SetNumber("_Normal_Str_Small", smallNorStr);
	material.SetNumber("_Normal_Dist", distNorStr);
	material.SetNumber("_RimPower", rimPowerMax);
}

void Custom_Ocean::OnAboutToDraw(Camera &camera)
{
	if(!Manager_Playfab::Instance() || !m_IsInit)
		return;
	if(!IsHighQuality() || isCameraAutomatic) {
		DropMirror();
		ShadeByHeight();
	} else if(camera.GetObject().Forward().y < 0) { // who looks up or level keeps the last image
		Reflect(camera);
		ShadeByHeight();
	}
}

// Seen from high above, waves are small and foam is thin.
void Custom_Ocean::ShadeByHeight()
{
	Handle<Camera> main = Camera::Main();
	if(!main)
		return;
	// Height 125 of 250 gives value 0.5 and ratio 0.5. Below 25 the value stays at 0.1 and above
	// 225 at 0.9, so neither factor reaches zero.
	float value = std::clamp(main->GetObject().GetPosition().y / camMaxHeight, 0.1f, 0.9f), ratio = 1 - value;
	Material &material = *wave->GetSharedMaterial();
	// Both factors are squared here: at ratio 0.5 a strength of 1 gives 0.25, so big waves flatten
	// faster than small ones.
	material.SetNumber("_Normal_Str_Big", ratio * bigNorStr * ratio * bigNorStr);
	material.SetNumber("_Normal_Str_Small", ratio * smallNorStr);
	material.SetNumber("_Normal_Dist", std::clamp(value * distNorStr, 0.02f, 1.f));
	material.SetNumber("_RimPower", std::clamp(rimPowerMax * ratio, rimPowerMin, rimPowerMax));
	material.SetNumber("_FoamStr", std::clamp(ratio * 10 * foamPower, 2.5f, 10.f));
}

void Custom_Ocean::Reflect(Camera &camera)
{
	// The image is made anew after DropMirror or a change of textureSize, and mirror cameras that
	// already exist must be pointed at it. It has to exist before MirrorOf, which hands it to a
	// new camera.
	if(!m_Mirror || m_Mirror->Width() != textureSize) {
		m_Mirror = std::make_shared<Framebuffer>(textureSize, textureSize, FramebufferSetup{.mipmaps = true});
		for(auto &[viewing, mirror] : m_Cameras)
			if(mirror)
				mirror->SetTarget(m_Mirror);
	}
	const Object &sea = GetObject();
	camera.RenderMirrored(MirrorOf(camera), sea.GetPosition(), sea.Up(), clipPlaneOffset);
	wave->GetSharedMaterial()->SetTexture("_ReflectionTex", m_Mirror->GetColor());
}

Camera &Custom_Ocean::MirrorOf(Camera &camera)
{
	// Pairs with a camera that is gone are removed first, so the search below can dereference its
	// mirror.
	std::erase_if(m_Cameras, [](const auto &pair) { return !pair.first || !pair.second; });
	for(auto &[viewing, mirror] : m_Cameras)
		if(viewing.get() == &camera)
			return *mirror;
	// It draws only when it is told to.
	Obj object = NewSleepingObject("Water Refl Camera for " + camera.GetName(), &GetObject());
	Handle<Camera> mirror = object->Add<Camera>();
	mirror->SetEnabled(false);
	mirror->shadows = false;
	mirror->clear = ClearMode::Color;
	mirror->background = basicColor;
	// Water is left out even if reflectLayers names it.
	mirror->layerMask = (reflectLayers.empty() ? kAllLayers : LayerBits(reflectLayers)) & ~LayerBits({"Water"});
	mirror->SetTarget(m_Mirror);
	WakeUp(object);
	m_Cameras.push_back({&camera, mirror});
	return *mirror;
}

void Custom_Ocean::OnDestroyed() { DropMirror(); }

// The material outlives the scene: it must not keep the image.
void Custom_Ocean::DropMirror()
{
	// The renderer is still unset if the component is destroyed before Start has run.
	if(m_Mirror && wave)
		wave->GetSharedMaterial()->SetTexture("_ReflectionTex", Ref<Texture>());
	m_Mirror = nullptr;
}
