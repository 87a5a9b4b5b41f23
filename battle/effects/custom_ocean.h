#pragma once
// The sea's surface: looks calmer and flatter the higher the main camera stands and, at high
// graphics quality, mirrors what floats on it. It works each time a camera is about to draw it.

#include "core/game.h"
#include "engine/draw/renderer.h"

class Custom_Ocean : public Component {
public:
	// While the battle's camera leads itself, the mirror image is not worth its time.
	static inline bool isCameraAutomatic = false;

	// --- Set in the scene
	bool DevMode = false; // keeps its material and does not wait for the player's options
	int textureSize = 256;
	Color basicColor; // of the mirror image where nothing stands
	float clipPlaneOffset = 0.07f;
	std::vector<std::string> reflectLayers; // none: all
	float camMaxHeight = 250;               // from here on the sea is seen as from the sky
	float bigNorStr = 1, smallNorStr = 0.35f, distNorStr = 0.25f;
	float rimPowerMax = 5, rimPowerMin = 2.5f;
	float foamPower = 1;

	Handle<Renderer> wave;
	bool m_IsInit = false;

	// Another water, by the name of its material, from here on.
	void SetSea(std::string name);
	bool HasReflection() const { return m_Mirror != nullptr; }

	void OnFirstRun() override;
	void OnAboutToDraw(Camera &camera) override;
	void OnDestroyed() override;

private:
	Routine Start();
	void TakeMaterial();
	void DropMirror();
	void ShadeByHeight();
	void Reflect(Camera &camera);
	Camera &MirrorOf(Camera &camera);

	std::string m_Sea; // a battle's; none: as the scene has it
	Ref<Framebuffer> m_Mirror;
	std::vector<std::pair<Handle<Camera>, Handle<Camera>>> m_Cameras; // each viewing one with its mirrored one
};
