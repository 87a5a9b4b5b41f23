/*
 * Sets up two particle layers from one seed, so that the shadows repeat the pattern of the clouds.
 * A ray along the light then finds where the shadows belong, and only after that do both layers
 * play. From then on each frame shows or hides a layer, and thins it, by the camera's height.
 */
#include "battle/effects/custom_cloud.h"

#include "engine/core/layers.h"
#include "engine/draw/camera.h"
#include "engine/physics/queries.h"

COMPONENT(CustomCloud_v2, cloudVolume, cloudHeight, shadowHeight, cloudSize, cloudAmount, shadowPosAmp, cloudParticle,
          cloudParticle_Shadow, shadowAlt, shadowPlanePos)

namespace {
constexpr float kThickening = 60; // units of height
}

void CustomCloud_v2::OnCreated() { shadowAlt->SetPosition({0, shadowHeight, 0}); }

void CustomCloud_v2::OnFirstRun()
{
	m_Camera = Camera::Main();
	Tidy();
	// Again, since Tidy may have changed the height.
	shadowAlt->SetPosition({0, shadowHeight, 0});
	m_Light = World::Get().FindName("Directional Light");
	// Without a light cloudPs stays null, and OnLateStep does nothing.
	if(!m_Light)
		return;
	cloudPs = cloudParticle->Get<ParticleSystem>();
	cloudPs_Shadow = cloudParticle_Shadow->Get<ParticleSystem>();
	cloudParticle->SetPosition({0, cloudHeight, 0});
	for(const auto &[particles, height] : {std::pair(cloudPs, cloudHeight), {cloudPs_Shadow, shadowHeight}})
		if(const Ref<Material> &look = particles->GetMaterial())
			m_Layers.push_back({particles, height, look->GetColor()});
	unsigned seed = unsigned(EffectRandom().Range(0, 99999));
	const Vec3 place{-0.2f * cloudVolume, 0, 0}, scale{0.1f * cloudVolume, 0.1f * cloudVolume, 0.01f * cloudVolume};
	SetUp(*cloudPs, seed, place, scale);
	SetUp(*cloudPs_Shadow, seed, place - Vec3(0, 0, 0.1f), {scale.x, scale.y, 0});
	StartRoutine(PlaceShadows());
}

void CustomCloud_v2::Tidy()
{
	// A cloudAmount of 150 becomes 100, and one of 0 becomes 1.
	auto hold = [](float &setting, float least, float most) { setting = setting > most ? most : setting <= 0 ? least : setting; };
	hold(shadowPosAmp, 0.01f, 1);
	hold(cloudAmount, 1, 100);
	// The shadows are put under the clouds before either height gets its default: with clouds at 0
	// and shadows at 40, the shadows go to 0, then 20, and the clouds to 50.
	if(cloudHeight <= shadowHeight)
		shadowHeight = 0.9f * cloudHeight;
	if(shadowHeight <= 0)
		shadowHeight = 20;
	if(cloudHeight <= 0)
		cloudHeight = 50;
}

void CustomCloud_v2::SetUp(ParticleSystem &layer, unsigned seed, Vec3 place, Vec3 scale) const
{
	// A volume of 200 and a size of 100 give 2, hence a rate of 10 and, at 50 percent, at most 10
	// particles.
	const float born = cloudVolume / cloudSize;
	layer.Stop();
	layer.Clear();
	layer.seed = seed;
	layer.prewarm = true;
	layer.size = {0.5f * cloudSize, 2 * cloudSize};
	layer.rate = born * 5;
	layer.max = RoundToInt(born * 10 * cloudAmount / 100);
	layer.shapePosition = place;
	layer.shapeScale = scale;
	layer.Simulate(layer.duration);
}

Routine CustomCloud_v2::PlaceShadows()
{
	co_await Seconds(0.1);
	if(RayHit hit = Raycast(cloudParticle->GetPosition(), m_Light->Forward(), 2000, LayerBits({"Cloud"}))) {
		cloudParticle_Shadow->SetPosition(hit.point * shadowPosAmp);
		Vec3 place = cloudParticle_Shadow->GetPosition();
		// The floor prevents a division by 0. At a distance of 40, shadows moved 20 along x are
		// stretched 1.75 times.
		float distance = std::max(glm::distance(shadowAlt->GetPosition(), shadowPlanePos), 0.01f);
		cloudParticle_Shadow->SetLocalScale(
		        {std::abs(place.x / distance * 1.5f) + 1, 1, std::abs(place.z / distance * 1.5f) + 1});
	} else
		shadowPlanePos = kZero;
	// The surface has to stay active until the ray has been cast.
	shadowAlt->SetActive(false);
	cloudPs->Play();
	cloudPs_Shadow->Play();
}

// A camera that rises through a layer doesn't meet all of it at once.
void CustomCloud_v2::OnLateStep()
{
	if(!m_Camera || !cloudPs)
		return;
	// They fill the whole picture, which takes a processor too long.
	const bool isShown = !Device::Get() || Device::Get()->HasTime();
	const float height = m_Camera->GetObject().GetPosition().y;
	cloudPs->isSeen = isShown && height > cloudHeight;
	cloudPs_Shadow->isSeen = isShown && height > shadowHeight;
	for(const Layer &layer : m_Layers)
		if(layer.particles->isSeen) {
			Color look = layer.look;
			// Always from the kept colour, or the fading would add up. Clouds at 80 have half
			// their alpha for a camera at 110, and all of it from 140.
			look.a *= Clamp01((height - layer.height) / kThickening);
			layer.particles->GetMaterial()->SetColor(look);
		}
}
