/*
 * Mixes the look of sky, light and haze for an hour out of a table of fixed looks, and keeps the
 * one environment that the whole picture is drawn with. An Atmosphere takes the look of its hour,
 * puts its own haze, clouds and overcast on top and writes the result over the shared one. The
 * last to do so rules, and only that one puts the usual hour back when it is disabled. Lights do
 * no mixing: they stand in a shared list while they are enabled, for the drawing code to search.
 */
#include "engine/draw/environment.h"

#include "engine/core/layers.h"
#include "engine/core/world.h"

namespace engine {

RECORD_ENUM(LightKind, Sun, Point)
COMPONENT(Light, kind, color, intensity, range, shadows, layerMask, only, hour)
COMPONENT(Atmosphere, hour, hazeDistance, clouds, overcast)

namespace {

// Takes 0xRRGGBB: 0x0c1a3a becomes 12/255, 26/255 and 58/255, with alpha 1.
constexpr Color Rgb(unsigned value)
{
	return {float(value >> 16 & 255) / 255.f, float(value >> 8 & 255) / 255.f, float(value & 255) / 255.f, 1};
}

// The looks that every hour is mixed from. The sun stands to the side and a little behind
// the usual view at noon, so that ships show a lit and a shaded side.
struct Key {
	float hour;
	Environment look;
};

const Environment kNight{.zenith = Rgb(0x0c1a3a),
                         .horizon = Rgb(0x3a5a86),
                         .sunGlow = Rgb(0x7f9ac6),
                         .haze = Rgb(0x34517a),
                         .skyLight = Rgb(0x5f7db4),
                         .groundLight = Rgb(0x2a3c5e),
                         .sunLight = Rgb(0xa8c0ee),
                         .toSun = {-0.62f, 0.4f, 0.66f},
                         .sunStrength = 0.7f,
                         .lamps = 1,
                         .clouds = 0.4f};

const Environment kDawn{.zenith = Rgb(0x3d6296),
                        .horizon = Rgb(0xf6bf95),
                        .sunGlow = Rgb(0xffb070),
                        .haze = Rgb(0xe3b69d),
                        .skyLight = Rgb(0xb2b8da),
                        .groundLight = Rgb(0x6a667e),
                        .sunLight = Rgb(0xffc794),
                        .toSun = {0.86f, 0.2f, 0.5f},
                        .sunStrength = 1.5f,
                        .lamps = 0.5f,
                        .clouds = 0.5f};

const Environment kDay{.zenith = Rgb(0x2f7fc9),
                       .horizon = Rgb(0xcfe9f3),
                       .sunGlow = Rgb(0xfff1cc),
                       .haze = Rgb(0xbfdfec),
                       .skyLight = Rgb(0xb4cfe6),
                       .groundLight = Rgb(0x5f8796),
                       .sunLight = Rgb(0xfff0d6),
                       .toSun = {0.55f, 0.66f, -0.5f},
                       .sunStrength = 1.25f,
                       .lamps = 0,
                       .clouds = 0.48f};

const Environment kDusk{.zenith = Rgb(0x34477f),
                        .horizon = Rgb(0xf59a62),
                        .sunGlow = Rgb(0xff8a4a),
                        .haze = Rgb(0xd08a72),
                        .skyLight = Rgb(0x9c98cc),
                        .groundLight = Rgb(0x55506e),
                        .sunLight = Rgb(0xffab6c),
                        .toSun = {-0.8f, 0.16f, 0.56f},
                        .sunStrength = 1.5f,
                        .lamps = 0.8f,
                        .clouds = 0.52f};

// Hours must ascend from 0 to 24, or the search in EnvironmentAt could run past the end. Two
// neighbours with the same look hold it still: full day lasts from 9 to 16.
const Key kKeys[] = {{0, kNight}, {4.5f, kNight}, {6.5f, kDawn},   {9, kDay},
                     {16, kDay},  {18.5f, kDusk}, {20.5f, kNight}, {24, kNight}};

Environment Mix(const Environment &a, const Environment &b, float part)
{
	// The haze distances are not mixed but stay those of a; no look in the table sets them.
	Environment mixed = a;
	for(Color Environment::*color : {&Environment::zenith, &Environment::horizon, &Environment::sunGlow, &Environment::haze,
	                                 &Environment::skyLight, &Environment::groundLight, &Environment::sunLight})
		mixed.*color = Lerp(a.*color, b.*color, part);
	for(float Environment::*number : {&Environment::sunStrength, &Environment::lamps, &Environment::clouds})
		mixed.*number = Lerp(a.*number, b.*number, part);
	// Both directions get length 1 first, so that neither weighs more, and once more afterwards,
	// because mixing shortens them.
	mixed.toSun = Normalise(Lerp(Normalise(a.toSun), Normalise(b.toSun), part));
	return mixed;
}

// Beneath a closed sky everything is as bright as the hour has it, and grey.
void CloseSky(Environment &look, float share)
{
	for(Color Environment::*color : {&Environment::zenith, &Environment::horizon, &Environment::sunGlow, &Environment::haze,
	                                 &Environment::skyLight, &Environment::groundLight, &Environment::sunLight}) {
		const Color clear = look.*color;
		const float bright = clear.r * 0.3f + clear.g * 0.59f + clear.b * 0.11f;
		look.*color = Lerp(clear, {bright * 0.9f, bright * 0.97f, bright * 1.02f, 1}, share);
	}
	// The order counts: the zenith moves towards the horizon before the horizon itself moves
	// towards the haze. All three are greyed by now. A full share also leaves the sun 40% of its
	// strength, 1.25 becoming 0.5.
	look.zenith = Lerp(look.zenith, look.horizon, share * 0.45f);
	look.horizon = Lerp(look.horizon, look.haze, share * 0.8f);
	look.sunGlow = Lerp(look.sunGlow, Rgb(0), share * 0.85f);
	look.sunStrength *= 1 - share * 0.6f;
}

// In the order of enabling, and not owned: a Light has to take itself out before it dies.
std::vector<Light *> s_Lights;
constexpr float kUsualHour = 11;

} // namespace

Environment EnvironmentAt(float hour)
{
	hour = std::clamp(hour, 0.f, 24.f);
	const Key *next = std::begin(kKeys) + 1;
	while(hour > next->hour)
		next++;
	const Key &last = next[-1];
	// At 5.5 the neighbours are 4.5 and 6.5, so night and dawn mix half and half, and lamps come
	// to 0.75.
	return Mix(last.look, next->look, InverseLerp(last.hour, next->hour, hour));
}

Environment &GetEnvironment()
{
	static Environment environment = EnvironmentAt(kUsualHour);
	return environment;
}

namespace {
// Only compared, never read through.
const Atmosphere *s_Ruling = nullptr; // whoever set the environment last
}

void Atmosphere::OnDisabled()
{
	// If another Atmosphere has been applied in the meantime, its look stays.
	if(s_Ruling == this)
		GetEnvironment() = EnvironmentAt(kUsualHour);
}

void Atmosphere::Apply()
{
	s_Ruling = this;
	Environment look = EnvironmentAt(hour);
	look.hazeEnd = hazeDistance;
	look.hazeStart = hazeDistance * 0.06f;
	if(clouds >= 0)
		look.clouds = clouds;
	CloseSky(look, overcast);
	GetEnvironment() = look;
}

// --- Light

Light::~Light() { Leave(); }

void Light::OnCreated()
{
	// Names replace the mask altogether; without any, the mask stays as it was set.
	if(!only.empty())
		layerMask = LayerBits(only);
}

void Light::OnEnabled() { s_Lights.push_back(this); }

void Light::OnDisabled() { Leave(); }

// Does nothing for a light that is not in the list, so the destructor can call it after OnDisabled
// has.
void Light::Leave() { std::erase(s_Lights, this); }

const std::vector<Light *> &Light::All() { return s_Lights; }

DrawQuality &GetDrawQuality()
{
	static DrawQuality quality;
	return quality;
}

} // namespace engine
