#pragma once
// The shaders of the world, and what all of them know about the frame. For the renderer only.

#include "engine/draw/device.h"

namespace engine {

// Light and air for one view, laid out as the shaders read it (std140). Colours are squared:
// light is added up in a space near to how it adds up outside, and the root is taken at the end.
struct FrameValues {
	Mat4 viewProjection;
	Mat4 toShadow; // from the world into the shadow map
	Vec4 eye;      // w: game time
	Vec4 toSun;
	Vec4 sunLight; // w: how far lamps are lit
	Vec4 skyLight;
	Vec4 groundLight;
	Vec4 zenith;
	Vec4 horizon;
	Vec4 sunGlow;
	Vec4 haze;               // w: where it begins
	Vec4 right, up, forward; // from the middle of the picture to its edges, and into it
	Vec4 shores;             // x and z of the map's corner, 1 / its size, 0 without a map
	Vec4 picture;            // width and height in pixels, the far plane, 1 / the haze's depth
	Vec4 waves;              // of the sea in view: length, height and a metre in the scene, its level; 0 without one
	Vec4 pointPlaces[4];     // w: 1 / range squared, 0: none
	Vec4 pointLights[4];
};

constexpr int kFrameBinding = 0;
constexpr int kShadowUnit = 7;
constexpr int kShoresUnit = 8;
constexpr int kBehindUnit = 9;

// What a variant of a shader has to do; each is compiled when it is first needed.
enum ShaderPart {
	kTextured = 1, // reads _MainTex
	kShadowed = 2, // reads the shadow map
	kOpaque = 4,
	kPointLights = 8,
	kMirror = 16,       // reads _ReflectionTex
	kLand = 32,         // there are shores
	kLitAtCorners = 64, // in place of every pixel: much the same on small, flat faces; for triangles of the frame only
};
Shader &FindShader(std::string_view name, int parts);
// Hands the values to all shaders.
void SetFrameValues(const FrameValues &values);

} // namespace engine
