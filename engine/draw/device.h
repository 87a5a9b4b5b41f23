#pragma once
// The screen and the graphics card. A window, or an offscreen context without a display,
// with OpenGL 3.3 behind it; the picture goes into a framebuffer of our own size and from
// there to the window. Without OpenGL 3.3 there is no Device: Device::Get() is null, one
// line says so, and the game runs on without pictures.
//
// How work reaches the screen, in the order of Phase::Draw (see engine/core/world.h):
//
//   kDrawCameras    Every active Camera draws the Renderers it sees (renderer.h): meshes,
//                   particles, lines, sprites and world text submit themselves to its
//                   DrawList, which sorts and batches them.
//   kDrawInterface  Overlay canvases draw over the finished picture with the classes below.
//   kDrawPresent    The picture reaches the window and the files that asked for it.
//
// Whatever draws by itself is a System in Phase::Draw and returns at once in a frame that
// is not drawn: a headless run draws only when a picture is asked for.
//
//     const System canvases(Phase::Draw, kDrawInterface, &DrawCanvases);
//     void DrawCanvases()
//     {
//         if(!DrawsThisFrame())
//             return;
//         Device::Get()->SetState({.blend = Blend::Premultiplied});
//         shader->Use(); shader->Set("uScreen", ...); texture->Bind(0); geometry->Draw();
//     }

#include <cstdint>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/math.h"
#include "engine/data/record.h"

struct SDL_Window;

namespace engine {

constexpr int kDrawCameras = 0;
constexpr int kDrawInterface = 100;
constexpr int kDrawPresent = 1000;

// Size and kind of the screen, also when nothing is drawn.
struct Screen {
	int width = 1280, height = 720; // pixels of the picture
	float dpi = 96;                 // never 0
	Vec4 safeArea{0, 0, 1280, 720}; // x, y from the bottom left, width, height
	float Aspect() const { return float(width) / float(height); }
};
const Screen &GetScreen();
// Changes the size of the picture; a window keeps its own size and shows it scaled.
void SetScreenSize(int width, int height);

enum class PixelFormat { Rgba, Alpha, Depth }; // Alpha: one byte a pixel, read as (1, 1, 1, a)

struct TextureSetup {
	PixelFormat format = PixelFormat::Rgba;
	bool smooth = true;
	bool mipmaps = false;
	bool repeat = false;
	int levels = 0; // of smaller copies; 0: down to a single pixel
};

// Pixels on the card. The first row given lies at v = 0.
class Texture {
public:
	Texture(int width, int height, const void *pixels, TextureSetup setup = {}); // null pixels: empty
	~Texture();
	Texture(const Texture &) = delete;
	// Replaces a part, as when a glyph joins an atlas.
	void Update(int x, int y, int width, int height, const void *pixels);
	void MakeMipmaps();
	void Bind(int unit) const;
	int Width() const { return m_Width; }
	int Height() const { return m_Height; }
	unsigned Id() const { return m_Id; }
	std::string name;

private:
	unsigned m_Id = 0;
	int m_Width, m_Height;
	TextureSetup m_Setup;
};

// A program of a vertex and a fragment part, both without "#version" and "precision".
// A part that does not compile is an error in the log, with its lines.
class Shader {
public:
	Shader(std::string name, const std::string &vertex, const std::string &fragment);
	~Shader();
	Shader(const Shader &) = delete;
	void Use() const;
	// Values of the shader in use; a name that the shader lacks is ignored.
	void Set(std::string_view name, int value);
	void Set(std::string_view name, float value);
	void Set(std::string_view name, Vec2 value);
	void Set(std::string_view name, Vec3 value);
	void Set(std::string_view name, Vec4 value);
	void Set(std::string_view name, Color value) { Set(name, Vec4(value.r, value.g, value.b, value.a)); }
	void Set(std::string_view name, const Mat4 &value);
	void Set(std::string_view name, const Vec4 *values, int count);
	const std::string &GetName() const { return m_Name; }

	// The values that the program reads, in no order.
	struct Value {
		std::string name;
		int place;
		enum Kind { Number, Vector, Picture, Other } kind;
	};
	const std::vector<Value> &Values() const { return m_Values; }

private:
	int Find(std::string_view name) const;
	std::string m_Name;
	unsigned m_Id = 0;
	std::vector<Value> m_Values; // few enough to walk
};

// One value of a vertex: `location` as the shader names it, `components` numbers at `offset`.
struct VertexPart {
	int location;
	int components;
	enum Kind { Float, Byte } kind; // bytes are read as 0..1
	int offset;
	int perInstance = 0; // 1: taken from the second buffer, one a copy
};

// Vertices and the triangles between them. Filled once or anew in every frame.
class Geometry {
public:
	Geometry(std::initializer_list<VertexPart> parts, int stride, int instanceStride = 0);
	~Geometry();
	Geometry(const Geometry &) = delete;
	void SetVertices(const void *data, size_t bytes, bool oftenChanged = false);
	void SetIndices(const uint32_t *data, size_t count, bool oftenChanged = false);
	void SetInstances(const void *data, size_t bytes);
	// All of it, or a range of indices.
	void Draw() const { Draw(0, m_IndexCount); }
	void Draw(size_t firstIndex, size_t count) const;
	void DrawInstances(size_t count) const;

private:
	unsigned m_Array = 0, m_Vertices = 0, m_Indices = 0, m_Instances = 0;
	size_t m_IndexCount = 0;
};

struct FramebufferSetup {
	bool depth = true;
	bool color = true;
	bool readableDepth = false; // as a texture that shaders can compare with
	bool mipmaps = false;
	int samples = 1; // more smooth the edges; Resolve() then brings the picture into the texture
};

// A picture to draw into, whose colours can be a texture afterwards.
class Framebuffer {
public:
	Framebuffer(int width, int height, FramebufferSetup setup = {});
	~Framebuffer();
	Framebuffer(const Framebuffer &) = delete;
	void Bind() const; // and the viewport to all of it
	// Brings what was drawn into the texture: smooths the edges and makes the smaller copies.
	void Resolve() const;
	void CopyTo(const Framebuffer &other) const; // of the same size, edges smoothed
	int Width() const { return m_Width; }
	int Height() const { return m_Height; }
	std::vector<uint8_t> Read() const; // four bytes a pixel, the top row first
	const Ref<Texture> &GetColor() const { return m_Color; }
	const Ref<Texture> &GetDepth() const { return m_DepthTexture; }

private:
	friend class Device;
	unsigned m_Id = 0, m_DepthBuffer = 0;
	unsigned m_Smooth = 0, m_SmoothColor = 0; // drawn into in place of the texture when there are samples
	int m_Width, m_Height;
	Ref<Texture> m_Color, m_DepthTexture;
};

enum class Blend { None, Alpha, Premultiplied, Additive, Multiply };
enum class Cull { None, Back, Front };

// How triangles are put into the picture. The rest of the card's state belongs to nobody:
// set all that a draw needs.
struct DrawState {
	Blend blend = Blend::None;
	Cull cull = Cull::None;
	bool depthTest = false;
	bool depthWrite = false;
	bool operator==(const DrawState &) const = default;
};

struct DeviceSetup {
	std::string title = "Kelvarin";
	int width = 1280, height = 720;
	bool window = true;     // false: offscreen, no display needed
	bool everyFrame = true; // false: draws only for pictures that are asked for
};

class Device {
public:
	// False, after one line in the log, when there is no OpenGL 3.3.
	static bool Open(const DeviceSetup &setup = {});
	// Nothing is drawn from here on. What lies on the card stays valid, also for a Device opened later.
	static void Close();
	static Device *Get(); // null when nothing can be drawn

	// --- The frame.
	// The finished picture is written to this PNG file at the end of the next drawn frame,
	// which is this one if it has not been drawn yet.
	void RequestPicture(std::string file);
	void SetEveryFrame(bool everyFrame) { m_EveryFrame = everyFrame; }
	Framebuffer &Picture() { return *m_Picture; }
	// Whether there is time for costly niceties: a graphics card, or a run that only takes pictures.
	bool HasTime() const { return !m_Software || !m_EveryFrame; }
	void Finish();                                // waits until everything is drawn, for measuring
	int DrawCalls() const { return m_DrawCalls; } // of the frame so far, or the last one

	// --- Drawing.
	void SetState(const DrawState &state);
	// Only pixels inside take part; x, y from the bottom left. Clear it with no arguments.
	void SetClip(int x, int y, int width, int height);
	void SetClip();
	void Clear(const Color *color, bool depth);

	SDL_Window *Window() const { return m_Window; }

	// --- Called by the frame itself.
	void FollowWindow();
	void BeginFrame();
	void Present();

private:
	friend class Geometry;
	friend bool DrawsThisFrame();
	friend void SetScreenSize(int width, int height);
	Device() = default;
	bool MakeContext(const DeviceSetup &setup);

	SDL_Window *m_Window = nullptr;
	void *m_Context = nullptr;
	std::unique_ptr<Framebuffer> m_Picture;
	std::vector<std::string> m_Requests;
	DrawState m_State;
	bool m_StateKnown = false;
	bool m_Shown = false; // there is a window to show the picture in
	bool m_EveryFrame = true;
	bool m_Software = false; // the processor draws
	int m_DrawCalls = 0;
	int m_WindowWidth = 0, m_WindowHeight = 0; // in pixels, as last seen
};

// Whether Phase::Draw of this frame makes pixels.
bool DrawsThisFrame();

} // namespace engine
