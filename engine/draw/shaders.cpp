/*
 * Holds the GLSL text for surfaces, water, smoke, sky and shadow maps, and builds programs from it
 * when they are first asked for. FindShader looks a name up in kSources, drops the parts that make
 * no difference to it, and joins defines, common pieces and the shader's own text; the program is
 * kept for later calls. SetFrameValues fills the uniform block from which the programs read view,
 * light and time, so it has to run before drawing with another view. Lit surfaces, sea and sky
 * reckon in linear light: colours are squared on the way in, and the root is taken at the end.
 */
#include "engine/draw/shaders.h"

#include <map>

#include <epoxy/gl.h>

#include "engine/core/log.h"

namespace engine {

namespace {

// SetFrameValues copies FrameValues into this block byte for byte, so both must list the same
// fields in the same order. The fourth numbers carry values of their own: uEye.w is the time,
// uSunLight.w how far lamps are lit, uWaves.w the sea's level. Haze begins at uHaze.w and thickens
// by uPicture.w for each unit of length. With 100 and 0.01, a place 150 away, seen level, has a
// depth of 0.5 and takes 0.5 * 1.5 = 0.75 of the haze's colour. Straight down, the distance counts
// for nothing.
constexpr const char *kFrame = R"(
layout(std140) uniform Frame {
	mat4 uViewProjection;
	mat4 uToShadow;
	vec4 uEye, uToSun, uSunLight, uSkyLight, uGroundLight, uZenith, uHorizon, uSunGlow, uHaze, uRight, uUp, uForward, uShores, uPicture, uWaves;
	vec4 uPointPlaces[4], uPointLights[4];
};

// The sky without its clouds, as the sea mirrors it.
vec3 SkyColor(vec3 direction)
{
	float low = 1.0 - clamp(direction.y, 0.0, 1.0);
	low *= low;
	float near = max(dot(direction, uToSun.xyz), 0.0);
	float glow = near * near * near;
	return mix(uZenith.rgb, uHorizon.rgb, low * low) + uSunGlow.rgb * glow * glow * (0.35 + 0.65 * low);
}

vec3 HazeColor(vec3 direction)
{
	float near = max(dot(direction, uToSun.xyz), 0.0);
	near *= near;
	return uHaze.rgb + uSunGlow.rgb * (near * near * near * 0.35);
}

// toEye is a direction, distance the length of the way.
vec3 Hazy(vec3 color, vec3 toEye, float distance)
{
	// It lies low over the sea: looking down there is little of it.
	float depth = clamp((distance * (1.0 - abs(toEye.y)) - uHaze.w) * uPicture.w, 0.0, 1.0);
	return mix(color, HazeColor(-toEye), depth * (2.0 - depth));
}
)";

// For fragments only: vShadowSpot comes from StandAt, so a vertex shader that is built with
// SHADOWS has to call that. The spot runs from 0 to 1 across the map, and its z is compared with
// the depth kept there. Nothing is divided by w, which fits the parallel rays of the sun. Beyond
// the map, and within 0.01 of its edge, everything counts as sunlit: at x = 0.995 edge.x is 0.495,
// and step gives 1. Else the border would show as a line.
constexpr const char *kShadow = R"(
#ifdef SHADOWS
uniform sampler2DShadow uShadowMap;
in vec3 vShadowSpot;
float Sunlit()
{
	vec2 edge = abs(vShadowSpot.xy - 0.5);
	return max(texture(uShadowMap, vShadowSpot), step(0.49, max(edge.x, edge.y)));
}
#else
float Sunlit() { return 1.0; }
#endif
)";

// What every mesh and every triangle of the frame brings along.
constexpr const char *kVertex = R"(
layout(location = 0) in vec3 aPosition;
layout(location = 1) in vec3 aNormal;
layout(location = 2) in vec2 aUv;
layout(location = 3) in vec4 aColor;
layout(location = 4) in vec4 aRow0;
layout(location = 5) in vec4 aRow1;
layout(location = 6) in vec4 aRow2;
layout(location = 7) in vec4 aTint;

const vec4 kNowhere = vec4(0.0, 0.0, 2.0, 1.0); // outside every picture

vec3 ToWorld(vec3 point)
{
	vec4 p = vec4(point, 1.0);
	return vec3(dot(aRow0, p), dot(aRow1, p), dot(aRow2, p));
}

// Stays upright on surfaces that are scaled unevenly or mirrored.
vec3 NormalToWorld(vec3 normal)
{
	vec3 x = cross(aRow1.xyz, aRow2.xyz);
	return vec3(dot(x, normal), dot(cross(aRow2.xyz, aRow0.xyz), normal), dot(cross(aRow0.xyz, aRow1.xyz), normal))
		* sign(dot(aRow0.xyz, x));
}

// What is flat in the world is flat in the shadow map too, so its corners tell where all of it lies there.
#ifdef SHADOWS
out vec3 vShadowSpot;
#endif
void StandAt(vec3 place)
{
	gl_Position = uViewProjection * vec4(place, 1.0);
#ifdef SHADOWS
	vShadowSpot = (uToShadow * vec4(place, 1.0)).xyz;
#endif
}
)";

// --- lit: _Color, _MainTex, _Gloss (0..1). Where vertex colours have an opacity below 1
// they are lamps and windows, which shine when it is dark.
constexpr const char *kLight = R"(
uniform float _Gloss;
vec3 Lit(vec4 paint, vec3 normal, vec3 place, float sunlit)
{
	vec3 albedo = paint.rgb * paint.rgb;
	vec3 toEye = uEye.xyz - place;
	float distance = length(toEye);
	toEye /= distance;
	float facing = dot(normal, uToSun.xyz);
	float sun = max(facing, 0.0) * sunlit;

	vec3 light = mix(uGroundLight.rgb, uSkyLight.rgb, normal.y * 0.5 + 0.5) + uSunLight.rgb * sun;
	for(int i = 0; i < POINTS; i++) {
		vec3 to = uPointPlaces[i].xyz - place;
		float near = max(1.0 - dot(to, to) * uPointPlaces[i].w, 0.0);
		light += uPointLights[i].rgb * near * near * (0.35 + 0.65 * max(dot(normal, normalize(to)), 0.0));
	}
	// A seam of sky light keeps shapes apart from what lies behind them.
	float rim = 1.0 - max(dot(normal, toEye), 0.0);
	rim *= rim;
	vec3 color = albedo * light + uSkyLight.rgb * (rim * rim * 0.16 * (0.4 + 0.6 * max(normal.y, 0.0)));
	float shine = max(dot(normal, normalize(toEye + uToSun.xyz)), 0.0);
	shine *= shine; shine *= shine; shine *= shine; shine *= shine;
	color += uSunLight.rgb * (shine * shine * _Gloss * sun);
#ifdef OPAQUE
	// Dark glass by day is a warm window by night; what has a colour of its own shines in it.
	vec3 lamp = max(albedo.r, max(albedo.g, albedo.b)) < 0.12 ? vec3(1.0, 0.62, 0.26) : albedo * 2.2;
	color += lamp * ((1.0 - paint.a) * uSunLight.w);
#endif
	return sqrt(Hazy(color, toEye, distance));
}
)";

// With AT_CORNERS the whole of Lit runs here, once for full shadow and once for full sun, and each
// pixel only mixes the two by Sunlit. That way leaves out aRow0 to aRow2, aTint and aUv: it is for
// triangles that are in world space already, carry their tint in aColor and need no picture. Haze
// and lamps are then reckoned at corners too, so large triangles show them coarsely. The other way
// hands on what Lit needs at each pixel; the normal may have any length there, as the fragment
// shader normalizes it.
constexpr const char *kLitVertex = R"(
uniform vec4 _Color;
uniform vec4 _MainTex_ST;
#ifdef AT_CORNERS
out vec3 vShaded, vSunlit;
#else
out vec3 vPlace;
out vec3 vNormal;
out vec4 vColor;
out vec2 vUv;
#endif
void main()
{
#ifdef AT_CORNERS
	vec3 normal = normalize(aNormal);
	vShaded = Lit(aColor * _Color, normal, aPosition, 0.0);
	vSunlit = Lit(aColor * _Color, normal, aPosition, 1.0);
	StandAt(aPosition);
#else
	vPlace = ToWorld(aPosition);
	vNormal = NormalToWorld(aNormal);
	vColor = aColor * aTint * _Color;
	vUv = aUv * _MainTex_ST.xy + _MainTex_ST.zw;
	StandAt(vPlace);
#endif
}
)";

// The cloth is pushed along its normal in proportion to aPosition.y, and slope is the derivative
// of that push along u, which tilts the normal to match; whoever changes one formula has to change
// the other. At a _WaveStrength of 0 swing is 0 and the folds have their full depth of 0.16; from
// 0.4 on the folds are gone and only the swing is left. No time comes in here: the waves run only
// as _WaveSpeed itself changes. StandAt writes gl_Position as well, so the line that sets it for
// the moved point must stay behind that call.
constexpr const char *kFlagVertex = R"(
uniform vec4 _Color;
uniform vec4 _MainTex_ST;
uniform float _WaveSpeed, _WaveStrength;
out vec3 vPlace;
out vec3 vNormal;
out vec4 vColor;
out vec2 vUv;
void main()
{
	// Fast at the mast (u = 0, y = 0), free at the other end. In a calm it hangs in folds, which the wind smooths.
	float phase = aUv.x * 9.0 - _WaveSpeed * 6.0 + aUv.y * 1.5, fold = aUv.x * 25.0;
	float swing = _WaveStrength * 0.25, depth = max(0.4 - _WaveStrength, 0.0) * 0.4;
	vec3 point = aPosition + aNormal * aPosition.y * (sin(phase) * swing + sin(fold) * depth);
	float slope = (sin(phase) + cos(phase) * aUv.x * 9.0) * swing + (sin(fold) + cos(fold) * fold) * depth;
	vPlace = ToWorld(point);
	vNormal = NormalToWorld(aNormal - vec3(0.0, slope, 0.0));
	vColor = aColor * aTint * _Color;
	vUv = aUv * _MainTex_ST.xy + _MainTex_ST.zw;
	// It casts its shadow as if it were at rest, and would else lie in that itself.
	StandAt(ToWorld(aPosition));
	gl_Position = uViewProjection * vec4(vPlace, 1.0);
}
)";

// Back faces are lit with their normal turned round, so thin things such as flags get light on
// both sides. The opacity goes into Lit before OPAQUE sets it to 1, because there it tells how
// strongly lamps shine: at 0.25, with uSunLight.w at 1, three quarters of the lamp's colour are
// added. The picture's opacity is multiplied in first, so on opaque surfaces its clear spots shine
// in the dark too.
constexpr const char *kLitFragment = R"(
out vec4 oColor;
#ifdef AT_CORNERS
in vec3 vShaded, vSunlit;
void main() { oColor = vec4(mix(vShaded, vSunlit, Sunlit()), 1.0); }
#else
#ifdef TEXTURED
uniform sampler2D _MainTex;
#endif
in vec3 vPlace;
in vec3 vNormal;
in vec4 vColor;
in vec2 vUv;
void main()
{
	vec4 paint = vColor;
#ifdef TEXTURED
	paint *= texture(_MainTex, vUv);
#endif
	oColor = vec4(Lit(paint, normalize(gl_FrontFacing ? vNormal : -vNormal), vPlace, Sunlit()), paint.a);
#ifdef OPAQUE
	oColor.a = 1.0;
#endif
}
#endif
)";

// --- unlit: _Color, _MainTex, _Daylight (0..1: how much it takes the colour of the light around),
// _Lamps (1: it shines when lamps do, and is not there by day).
constexpr const char *kUnlitVertex = R"(
uniform vec4 _Color;
uniform vec4 _MainTex_ST;
uniform float _Daylight, _Lamps;
out vec4 vColor;
out vec2 vUv;
void main()
{
	vec3 place = ToWorld(aPosition);
	vColor = aColor * aTint * _Color;
	vColor.a *= mix(1.0, uSunLight.w, _Lamps);
	if(_Daylight > 0.0) {
		vec3 toEye = uEye.xyz - place, light = min(sqrt(uSkyLight.rgb * 0.75 + uSunLight.rgb * 0.35), 1.1);
		vec3 normal = NormalToWorld(aNormal);
		normal *= inversesqrt(max(dot(normal, normal), 1e-6));
		light *= 0.9 + 0.16 * (normal.y + dot(normal, uToSun.xyz)); // puffs have a bright and a dark side
		float distance = length(toEye);
		vec3 lit = vColor.rgb * mix(vec3(1.0), light, _Daylight);
		vColor.rgb = sqrt(Hazy(lit * lit, toEye / distance, distance));
	}
	vUv = aUv * _MainTex_ST.xy + _MainTex_ST.zw;
	gl_Position = _Lamps * (1.0 - uSunLight.w) < 1.0 ? uViewProjection * vec4(place, 1.0) : kNowhere;
}
)";

// Daylight and haze are already in vColor, as kUnlitVertex reckons them at the corners. What
// shines only with lamps costs nothing by day: with _Lamps at 1 and uSunLight.w at 0 all corners
// stand at kNowhere, and the triangles are clipped before they get here. Without TEXTURED no
// sampler is declared, and the colour goes out as it came.
constexpr const char *kUnlitFragment = R"(
#ifdef TEXTURED
uniform sampler2D _MainTex;
#endif
in vec4 vColor;
in vec2 vUv;
out vec4 oColor;
void main()
{
	oColor = vColor;
#ifdef TEXTURED
	oColor *= texture(_MainTex, vUv);
#endif
}
)";

// --- glare: light in the air, which fades towards the water and is not cut off there. _Rise: how high that goes on.
constexpr const char *kGlareVertex = R"(
uniform vec4 _Color;
out vec4 vColor;
out vec3 vSpot; // in the picture, and how high
void main()
{
	vec3 place = ToWorld(aPosition);
	vColor = aColor * aTint * _Color;
	vSpot = vec3(aUv, place.y - uWaves.w);
	gl_Position = uViewProjection * vec4(place, 1.0);
}
)";

// The opacity follows a smooth step from the water up to _Rise. With _Rise at 4, a spot 1 above
// the water has rise 0.25 and keeps 0.0625 * 2.5, about 0.16 of its opacity; 2 above it keeps
// half, and at the level or below nothing. _Rise divides, so it has to be above 0.
constexpr const char *kGlareFragment = R"(
uniform sampler2D _MainTex;
uniform float _Rise;
in vec4 vColor;
in vec3 vSpot;
out vec4 oColor;
void main()
{
	float rise = clamp(vSpot.z / _Rise, 0.0, 1.0);
	oColor = texture(_MainTex, vSpot.xy) * vColor;
	oColor.a *= rise * rise * (3.0 - 2.0 * rise);
}
)";

// --- foam: lies on the water and takes the colour of the light around. As it grows old (its
// opacity falls) it is not fainter but torn, until the last of its web is gone; the water
// beneath stays pale with air a little longer. _MainTex: see MakeFoam. _Air: how much of that.
// _Varied: how much of the picture is mixed with itself, stretched, so that nobody sees it repeat along a wake.
constexpr const char *kFoamFragment = R"(
uniform sampler2D _MainTex;
uniform float _Air, _Varied;
in vec4 vColor;
in vec2 vUv;
out vec4 oColor;
void main()
{
	vec4 spot = texture(_MainTex, vUv);
	if(_Varied > 0.0)
		spot = mix(spot, texture(_MainTex, vec2(vUv.x * 0.382 + 0.45, vUv.y)), _Varied);
	float foam = clamp((spot.a * 1.3 - 1.0 + vColor.a) * 2.0, 0.0, 1.0);
	float air = spot.r * vColor.a * _Air;
	float cover = foam + air * (1.0 - foam);
	oColor = vec4(vColor.rgb * mix(vec3(0.42, 0.78, 0.8), vec3(1.0), foam / max(cover, 0.01)), cover);
}
)";

// --- plume: smoke along a line, thick at its root (u = 0) and torn towards its end. Its lumps
// grow and drift along by themselves. _MainTex: noise; _Drift: how fast.
constexpr const char *kPlumeFragment = R"(
uniform sampler2D _MainTex;
uniform float _Drift;
in vec4 vColor;
in vec2 vUv;
out vec4 oColor;
void main()
{
	// As many lumps along a stretch as the plume is wide there. Where edges are smooth, u may fall a little below 0.
	float time = uEye.w * _Drift, along = max(vUv.x, 0.0), place = log(1.0 + along * 11.0) * 2.2, age = sqrt(along);
	float lump = texture(_MainTex, vec2(place - time, vUv.y * 0.42)).a;
	float wisp = texture(_MainTex, vec2(place * 2.3 - time * 3.0, vUv.y * 0.97 + 0.3)).a;
	float side = abs(vUv.y * 2.0 - 1.0 + (lump - 0.5) * 0.9 * age);
	float thick = (1.0 - side) * 2.4 - (1.0 - wisp) * 0.9 - (1.0 - lump) * (0.2 + age);
	// Lit from above, where its lumps bulge.
	float light = 0.72 + lump * 0.35 + wisp * 0.2;
	oColor = vec4(vColor.rgb * light, clamp(thick, 0.0, 1.0) * vColor.a);
}
)";

// --- distort: bends what lies behind by _Distort, outwards from the middle of its picture,
// as far as _MainTex covers it.
constexpr const char *kDistortFragment = R"(
uniform sampler2D _MainTex;
uniform sampler2D uBehind;
uniform float _Distort;
in vec4 vColor;
in vec2 vUv;
out vec4 oColor;
void main()
{
	float bend = texture(_MainTex, vUv).a * vColor.a * _Distort;
	vec2 place = gl_FragCoord.xy / uPicture.xy - (vUv - 0.5) * bend * 0.12;
	oColor = vec4(texture(uBehind, place).rgb + bend * 0.04, clamp(bend * 12.0, 0.0, 1.0));
}
)";

// --- Shadow maps need the depth alone.
constexpr const char *kDepthVertex = R"(
void main() { gl_Position = uViewProjection * vec4(ToWorld(aPosition), 1.0); }
)";
// The card writes the depth without any help from here, so there is no colour to work out.
constexpr const char *kDepthFragment = "void main() {}";

// --- sky: _Clouds (0..1: how much of it they cover), _MainTex: their shape.
constexpr const char *kSkyVertex = R"(
out vec3 vDirection;
void main()
{
	vDirection = uForward.xyz + uRight.xyz * aPosition.x + uUp.xyz * aPosition.y;
	gl_Position = vec4(aPosition.xy, 1.0, 1.0);
}
)";

// Adding 0.11 to the height keeps the clouds' layer finite: at the horizon spot is about 9 long
// instead of endless. A place is cloudy where shape exceeds 1 - _Clouds: with _Clouds at 0.5, a
// shape of 0.6 covers 0.1 * 3.6 = 0.36, one of 0.5 nothing. Haze is mixed in last, over clouds and
// sun alike. At the horizon and below it is all there is, the same colour that Hazy gives to what
// is farthest away, so sea and sky meet without a seam; from a height of 1/12 on the sky is free
// of it.
constexpr const char *kSkyFragment = R"(
uniform sampler2D _MainTex;
uniform float _Clouds;
in vec3 vDirection;
out vec4 oColor;
void main()
{
	vec3 direction = normalize(vDirection);
	float up = max(direction.y, 0.0);
	vec3 color = SkyColor(direction);
	float near = max(dot(direction, uToSun.xyz), 0.0);

	// Clouds lie on a layer above the sea and flatten towards the horizon.
	vec2 spot = direction.xz / (up + 0.11);
	vec2 drift = vec2(uEye.w * 0.0012, uEye.w * 0.0007);
	float shape = texture(_MainTex, spot * 0.13 + drift).a;
	float cover = clamp((shape - 1.0 + _Clouds) * 3.6, 0.0, 1.0);
	cover *= clamp(up * 9.0, 0.0, 1.0);
	vec3 lit = uSkyLight.rgb * 0.62 + uSunLight.rgb * (0.26 + 0.3 * near * near) + uSunGlow.rgb * 0.2;
	color = mix(color, mix(lit, lit * 0.8, cover * cover * 0.8), cover * 0.86);

	// The sun's disc, or the moon's.
	color += uSunGlow.rgb * smoothstep(0.9994, 0.9998, near) * 3.0 * (1.0 - cover);
	color = mix(HazeColor(direction), color, clamp(up * 12.0, 0.0, 1.0));
	oColor = vec4(sqrt(color), 1.0);
}
)";

// How the sea rises and falls, for itself and for what lies on it. Foam follows it too: see SwellAt.
constexpr const char *kSwell = R"(
vec3 gOffset;
vec2 gSlope;
void AddWave(vec2 place, vec2 heading, float length, float height, float reach)
{
	float turns = 6.2831853 / length;
	float phase = dot(place, heading) * turns + uEye.w * sqrt(turns * uWaves.z * 9.81);
	height *= clamp(1.6 - reach / (length * 5.0), 0.0, 1.0); // no finer than the sea's rings can show
	gSlope += heading * (cos(phase) * height * turns);
	gOffset += vec3(-heading.x * cos(phase) * height * -0.7, sin(phase) * height, -heading.y * cos(phase) * height * -0.7);
}

void Swell(vec2 place)
{
	float reach = distance(place, uEye.xz);
	gOffset = vec3(0.0);
	gSlope = vec2(0.0);
	AddWave(place, vec2(0.94, 0.34), uWaves.x, uWaves.y, reach);
	AddWave(place, vec2(0.62, -0.78), uWaves.x * 0.61, uWaves.y * 0.55, reach);
	AddWave(place, vec2(-0.28, 0.96), uWaves.x * 0.37, uWaves.y * 0.33, reach);
}
)";

// --- waterline: a collar of water around a hull, in her metres; see waterline.cpp for its mesh. The tint
// tells her speed (red), her beam (green) and how much of it is seen. _MainTex: waves.
constexpr const char *kWaterlineVertex = R"(
out vec2 vUv;
out vec3 vShape; // across the foam, across the shade, strength of the foam
flat out vec4 vFoam;
void main()
{
	float speed = aTint.r, beam = aTint.g, aft = aUv.x, metre = length(vec3(aRow0.x, aRow1.x, aRow2.x));
	vec3 edge = ToWorld(aPosition), away = ToWorld(aPosition + aNormal) - edge;
	vec3 toEye = uEye.xyz - edge;
	float distance = length(toEye);
	toEye /= distance;

	// The bow's wave climbs quickly, falls off along the side and gathers again at the stern.
	float wave = min(aft * 14.0 + 0.3, 1.0) * (0.1 + 0.26 * exp(-aft * 3.0) + 0.1 * aft * aft);
	float foam = max(0.9 + beam * (0.03 + wave * speed), distance / metre * 0.003);
	// Towards the eye lies her dark mirror image, the longer the flatter one looks.
	float facing = max(dot(normalize(away.xz), toEye.xz), 0.0);
	float shade = beam * (0.3 + facing * min(0.26 / max(toEye.y, 0.01), 1.3));
	float across = aUv.y > 0.0 ? max(foam * 1.2, shade) * aUv.y : aUv.y;

	vec3 place = edge + away * across;
	Swell(place.xz);
	place.y = uWaves.w + gOffset.y;
	// Over the sea's coarser mesh, but not over her own sides; on the far side not so far that it shows through the hull.
	float above = uWaves.y * (1.5 + 2.0 * max(aUv.y, 0.0)) / max(toEye.y, 0.01);
	place += toEye * min(above + metre * 0.3, metre * (2.0 + 20.0 * facing));
	gl_Position = uWaves.z > 0.0 ? uViewProjection * vec4(place, 1.0) : kNowhere;

	vUv = vec2(aPosition.z * 0.005 + uEye.w * 0.008, (aPosition.x + aNormal.x * across) * 0.014);
	vShape = vec3(across / foam, across / shade, 0.72 + speed * (0.22 + 0.5 * exp(-aft * 6.0)));
	vec3 light = min(uSkyLight.rgb * 0.75 + uSunLight.rgb * 0.35, 1.0);
	vFoam = vec4(sqrt(Hazy(light, toEye, distance)), aTint.a * (1.0 - clamp((distance - uHaze.w) * uPicture.w, 0.0, 1.0)));
}
)";

constexpr const char *kWaterlineFragment = R"(
uniform sampler2D _MainTex;
in vec2 vUv;
in vec3 vShape;
flat in vec4 vFoam;
out vec4 oColor;
void main()
{
	vec4 wave = texture(_MainTex, vUv);
	float foam = clamp((vShape.z * (1.0 - vShape.x) + wave.a * 0.9 + wave.z * 1.2 - 1.36) * 2.4, 0.0, 0.88);
	float air = clamp(1.0 - vShape.x * 0.85, 0.0, 1.0) * (vShape.z - 0.62) * 0.6;
	float shade = clamp((1.0 - vShape.y) * (0.95 + wave.x * 0.9 - wave.z * 0.9), 0.0, 1.0) * 0.8;
	air *= 1.0 - foam;
	shade *= 1.0 - foam - air;
	float cover = foam + air + shade;
	vec3 color = vFoam.rgb * (foam + air * vec3(0.42, 0.78, 0.8) + shade * vec3(0.03, 0.1, 0.16));
	oColor = vec4(color / max(cover, 0.01), cover * vFoam.a);
}
)";

// --- sea: _Scale is the length of a metre in the scene, all other lengths are metres.
// The mesh is made of rings around the eye that reach the horizon.
constexpr const char *kSeaVertex = R"(
uniform vec4 _Color, _DeepColor, _ShallowColor, _FoamColor;
uniform float _Scale, _WaveLength, _Tiling;
out vec3 vPlace;
out vec2 vSlope;
out float vCrest;
out vec3 vFire; // light of lamps, guns and fires nearby
flat out vec3 vDeep, vShallow, vFoam; // lit
flat out float vTiling;

void main()
{
	float near = max(abs(uEye.y - aRow1.w), 5.0 * _Scale) * 0.35;
	float far = max(_WaveLength * _Scale * 8.0, near * 4.0);
	float reach = aUv.x > 1.0 ? far * exp2((aUv.x - 1.0) * log2(uPicture.z / far)) : aUv.x > 0.0 ? near * exp2(aUv.x * log2(far / near)) : 0.0;
	vec2 heading = reach > 0.0 ? normalize(aPosition.xz) : vec2(0.0);
	vec2 place = uEye.xz + heading * reach;
	Swell(place);
	vSlope = gSlope;
	vCrest = gOffset.y / uWaves.y;
	vPlace = vec3(place.x, aRow1.w, place.y) + gOffset;
	StandAt(vPlace);

	vec3 light = (uSkyLight.rgb * 0.8 + uSunLight.rgb * (0.45 * max(uToSun.y, 0.0) + 0.1)) * _Color.rgb;
	vDeep = _DeepColor.rgb * _DeepColor.rgb * light;
	vShallow = _ShallowColor.rgb * _ShallowColor.rgb * light;
	vFoam = _FoamColor.rgb * _FoamColor.rgb * (light * 0.9 + 0.02);
	vTiling = _Tiling / _Scale;
	vFire = vec3(0.0);
	for(int i = 0; i < 4; i++) {
		vec3 to = uPointPlaces[i].xyz - vPlace;
		float close = max(1.0 - dot(to, to) * uPointPlaces[i].w, 0.0);
		vFire += uPointLights[i].rgb * (close * close);
	}
}
)";

// The three looks at _MainTex go from broad swell to fine ripple, and their order counts: the
// height from the first bends spot for the other two. Slopes are stored around 0.5, hence the
// subtraction. The wind's patches and near weaken the finer two, which would only flicker from
// afar. The mirror's share is 0.03 looking straight down on flat water and 0.88 along it; between
// these, a _RimPower of 2 gives the square of away and 5 its fifth power. Foam is laid over the
// finished water, and haze over both, before the root is taken.
constexpr const char *kSeaFragment = R"(
uniform sampler2D _MainTex; // waves: slopes, height, foam
uniform sampler2D _ReflectionTex;
uniform sampler2D uShoreMap;
uniform float _Speed, _Normal_Str_Big, _Normal_Str_Small, _Normal_Dist, _RimPower, _FoamStr, _Reflection, _Glitter;
in vec3 vPlace;
in vec2 vSlope;
in float vCrest;
in vec3 vFire;
flat in vec3 vDeep, vShallow, vFoam;
flat in float vTiling;
out vec4 oColor;
void main()
{
	// What each picture of waves tells is added up at once: a processor has few places to keep it.
	vec2 spot = vPlace.xz * vTiling;
	float time = uEye.w * _Speed;
	vec3 toEye = uEye.xyz - vPlace;
	float distance = length(toEye);
	toEye /= distance;
	float near = 1.0 / (1.0 + distance * vTiling * 0.1); // from afar only the swell is left

	vec4 wave = texture(_MainTex, vec2(spot.x * 0.07 + spot.y * 0.03, spot.y * 0.045 - spot.x * 0.02) + time * 0.09);
	vec2 slope = vSlope + (wave.xy - 0.5) * (_Normal_Dist + 0.16);
	float through = vCrest * 0.16 + wave.z * 0.6;
	float crest = vCrest * 0.2 + wave.z * 0.9;
	// The wind ruffles the water in patches and leaves it smooth between them.
	vec2 gust = abs(fract(vec2(spot.x * 0.071 + spot.y * 0.11, spot.y * 0.083 - spot.x * 0.127) + wave.z * 0.3) - 0.5);
	float rough = clamp((gust.x + gust.y) * 2.2 - 0.25, 0.3, 1.1) * near;
	spot += wave.z * vec2(0.12, -0.09); // bent a little, so that the eye finds no pattern from high above

	wave = texture(_MainTex, spot + vec2(time, time * 0.4));
	slope += (wave.xy - 0.5) * (_Normal_Str_Big * rough);
	through = clamp(through + (wave.z - 0.35) * 0.45 * rough - 0.04, 0.0, 1.0);
	// Crests break along their steep front, and only where the wind is.
	crest = clamp(crest + wave.z + (wave.x - 0.5) * 0.3 + rough * 0.5 - 1.62, 0.0, 1.0) * _FoamStr;
	float web = wave.a * 0.55;

	wave = texture(_MainTex, vec2(spot.y * 4.3 - time * 2.1, spot.x * 4.3 + time * 1.2));
	vec2 ripple = wave.xy - 0.5;
	slope += ripple * (_Normal_Str_Small * rough);
	web += wave.a * 0.45;

	// Foam: thin lace on the crests, rings that run up the shores.
	float foam = min(crest * 0.5, 1.0) * clamp(wave.a * 1.5 + wave.z - 0.8, 0.0, 0.45);
#ifdef LAND
	float shore = texture(uShoreMap, (vPlace.xz - uShores.xy) * uShores.z).a;
	float swash = abs(fract(shore * 6.4 - uEye.w * 0.18) - 0.5) * 0.28;
	foam += clamp((shore + swash + web * 0.22 - 0.48) * 3.2, 0.0, 1.0) * clamp(web * 1.6 - 0.15, 0.0, 1.0);
	through = clamp(through * 0.55 + shore * 1.25, 0.0, 1.0);
#else
	through *= 0.55;
#endif

	vec3 normal = vec3(-slope.x, 1.0, -slope.y) * inversesqrt(1.0 + dot(slope, slope));
	float away = 1.0 - max(dot(normal, toEye), 0.0);
	float away2 = away * away;
	// About away to the power of _RimPower, 2 to 5.
	float mirror = 0.03 + 0.85 * mix(away2, away2 * away2 * away, (_RimPower - 2.0) * 0.3333);

	// Seen flat, the sides of the waves that face the eye mirror the sky well above the horizon.
	vec3 back = reflect(-toEye, normal);
	back.y = abs(back.y) * 0.75 + 0.22;
	vec3 sky = SkyColor(back);
#ifdef MIRROR
	// Ships stand before the sky in it: white leaves the sky as it is.
	vec3 seen = texture(_ReflectionTex, gl_FragCoord.xy / uPicture.xy + normal.xz * vec2(0.09, 0.16)).rgb;
	sky *= mix(vec3(1.0), seen * seen, _Reflection);
#endif
	// Light comes through the crests, and the ground shows where it is shallow.
	float lit = Sunlit(), shade = 0.5 + 0.5 * lit;
	vec3 color = mix(mix(vDeep, vShallow, through) * shade, sky, mirror);

	// The sun's path: small facets glitter where they lean as they must to throw it into the eye. From afar they are
	// too small to be seen one by one, and spread its light softly.
	float fine = clamp(near * near * 1.8, 0.4, 1.0);
	vec3 between = toEye + uToSun.xyz;
	vec2 miss = (slope + ripple * 0.5) * fine + between.xz / max(between.y, 0.02);
	float spark = 1.0 / (1.0 + dot(miss, miss) * 90.0 * fine);
	float lens = min(dot(uUp.xyz, uUp.xyz) * 12.0, 1.0); // a long one would fill the picture with it
	color += uSunGlow.rgb * (spark * spark * spark * fine * _Glitter * lit * lens);

	color += vFire * (0.01 + away2 * 0.11 + through * 0.06);

	color = mix(color, vFoam * shade, min(foam, 0.92));
	oColor = vec4(sqrt(Hazy(color, toEye, distance)), 1.0);
}
)";

struct Source {
	std::string_view name;
	const char *vertex, *fragment;
	// FindShader drops every other bit without a word, so a new #ifdef in a text does nothing
	// until its bit stands here. A bit too many only builds equal programs twice.
	int parts; // those that make a difference to it
};
// Of these, kPointLights sets a number instead of an #ifdef: without it POINTS is 0 and the loop
// in Lit makes no turn. The sea reads its four lights in a loop of its own and has no need of the
// bit.
constexpr int kLitParts = kTextured | kShadowed | kOpaque | kPointLights;
// A pair has to agree on what passes between them: the fragment shaders beside kUnlitVertex take
// vColor and vUv. The flag leaves out kLitAtCorners for that reason, as kLitFragment would then
// ask for vShaded and vSunlit, which kFlagVertex doesn't write. Foam, plume and distort always
// read their picture and so don't list kTextured. The first entry also stands in for unknown
// names.
constexpr Source kSources[] = {{"lit", kLitVertex, kLitFragment, kLitParts | kLitAtCorners},
                               {"unlit", kUnlitVertex, kUnlitFragment, kTextured},
                               {"glare", kGlareVertex, kGlareFragment, 0},
                               {"foam", kUnlitVertex, kFoamFragment, 0},
                               {"plume", kUnlitVertex, kPlumeFragment, 0},
                               {"distort", kUnlitVertex, kDistortFragment, 0},
                               {"flag", kFlagVertex, kLitFragment, kLitParts},
                               {"sea", kSeaVertex, kSeaFragment, kMirror | kLand | kShadowed},
                               {"waterline", kWaterlineVertex, kWaterlineFragment, 0},
                               {"sky", kSkyVertex, kSkyFragment, 0},
                               {"depth", kDepthVertex, kDepthFragment, 0}};

const Source &FindSource(std::string_view name)
{
	for(const Source &source : kSources)
		if(source.name == name)
			return source;
	// An unknown name isn't remembered, so this is logged at each call with it, while the picture
	// goes on with the lit shader.
	LogError("There is no shader \"" + std::string(name) + "\"");
	return kSources[0];
}

std::string Join(std::initializer_list<std::string_view> parts)
{
	std::string text;
	for(std::string_view part : parts)
		text += part;
	return text;
}

} // namespace

Shader &FindShader(std::string_view name, int parts)
{
	// Sources are told apart by their address, which is fixed as kSources lives as long as the
	// program. Nothing is ever taken out, and the map holds pointers, so a returned reference
	// stays good while others are added.
	static std::map<std::pair<const Source *, int>, std::unique_ptr<Shader>> shaders;
	const Source &source = FindSource(name);
	// Has to come before the lookup: the sky asked for with kTextured and kShadowed becomes the
	// sky with 0, and shares one program with every other way of asking.
	parts &= source.parts;
	// A new key gets an empty pointer here; as this is a reference, filling it further down fills
	// the map.
	std::unique_ptr<Shader> &shader = shaders[{&source, parts}];
	if(shader)
		return *shader;
	// Defined in both cases, since Lit uses it as a number. It may not exceed the length of
	// uPointPlaces and uPointLights in kFrame.
	std::string defines = parts & kPointLights ? "#define POINTS 4\n" : "#define POINTS 0\n";
	// The first pair is spelled out because it gives the type of the list; the others follow it.
	for(auto [part, text] : {std::pair(kTextured, "TEXTURED"),
	                         {kShadowed, "SHADOWS"},
	                         {kOpaque, "OPAQUE"},
	                         {kMirror, "MIRROR"},
	                         {kLand, "LAND"},
	                         {kLitAtCorners, "AT_CORNERS"}})
		if(parts & part)
			defines += Join({"#define ", text, "\n"});
	// GLSL knows only what stands above, so the order matters: Lit calls Hazy from kFrame, and the
	// shader's own text calls Lit, ToWorld, StandAt and Swell. kShadow goes to the fragments
	// alone, as it takes in the vShadowSpot that kVertex gives out.
	shader = std::make_unique<Shader>(std::string(name), Join({defines, kFrame, kLight, kVertex, kSwell, source.vertex}),
	                                  Join({defines, kFrame, kLight, kShadow, source.fragment}));
	// A program keeps the units of its samplers, so setting them once is enough. This also leaves
	// a new shader in use, but one that was found in the map returns earlier without that, so
	// callers can't count on it.
	shader->Use();
	// All three are set whatever the shader, though the sky, for one, has none of them.
	shader->Set("uShadowMap", kShadowUnit);
	shader->Set("uShoreMap", kShoresUnit);
	shader->Set("uBehind", kBehindUnit);
	return *shader;
}

void SetFrameValues(const FrameValues &values)
{
	static unsigned buffer = 0;
	// Made at the first call, when there is a graphics context, and then kept for all later
	// frames.
	if(!buffer)
		glGenBuffers(1, &buffer);
	glBindBuffer(GL_UNIFORM_BUFFER, buffer);
	// Replaces the whole store each time. Draws that were issued before still see the old values,
	// so one frame can go through several views with this one buffer.
	glBufferData(GL_UNIFORM_BUFFER, sizeof(values), &values, GL_STREAM_DRAW);
	// Binding it to the indexed point is what programs see; the plain binding above only serves
	// the upload.
	glBindBufferBase(GL_UNIFORM_BUFFER, kFrameBinding, buffer);
}

} // namespace engine
