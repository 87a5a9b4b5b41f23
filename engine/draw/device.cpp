#include "engine/draw/device.h"

#include <cstdlib>
#include <cstring>

#include <cairo.h>
#include <epoxy/gl.h>
#include <SDL2/SDL.h>

#include "engine/core/log.h"
#include "engine/core/world.h"

namespace engine {

namespace {

Screen s_Screen;
Device *s_Device = nullptr;  // what draws now
Device *s_Context = nullptr; // made once and kept until the program ends
bool s_Exiting = false;
bool s_Minimised = false; // the window: nobody would see the picture

constexpr int kShortestSide = 64;  // a minimised window has no size at all
constexpr int kLongestSide = 8192; // many cards draw into nothing longer; some desktops make strips of windows

void SetScreen(int width, int height)
{
	s_Screen.width = std::clamp(width, kShortestSide, kLongestSide);
	s_Screen.height = std::clamp(height, kShortestSide, kLongestSide);
	s_Screen.safeArea = {0, 0, s_Screen.width, s_Screen.height};
}

// No strip of a window, which could not be drawn, and none whose lower edge lies outside of a small desktop.
void FitWindow(SDL_Window *window, const DeviceSetup &setup)
{
	constexpr int kFrame = 64; // the title bar, and on Wayland the panels, of which it tells nothing
	SDL_SetWindowMinimumSize(window, 320, 180);
	SDL_Rect room;
	if(SDL_GetDisplayUsableBounds(std::max(SDL_GetWindowDisplayIndex(window), 0), &room) != 0)
		return;
	// Wayland would end a game that asks for it when it makes the window.
	if(setup.width > room.w || setup.height + kFrame > room.h)
		SDL_MaximizeWindow(window);
}

unsigned CompilePart(const std::string &name, GLenum kind, const std::string &source)
{
	const char *parts[] = {"#version 330 core\n", source.c_str()};
	unsigned part = glCreateShader(kind);
	glShaderSource(part, 2, parts, nullptr);
	glCompileShader(part);
	int done = 0;
	glGetShaderiv(part, GL_COMPILE_STATUS, &done);
	if(!done) {
		char text[2000] = "";
		glGetShaderInfoLog(part, sizeof(text), nullptr, text);
		LogError("Shader " + name + ": " + text);
	}
	return part;
}

} // namespace

const Screen &GetScreen() { return s_Screen; }

void SetScreenSize(int width, int height)
{
	if(width == s_Screen.width && height == s_Screen.height)
		return;
	SetScreen(width, height);
	if(Device *device = Device::Get())
		device->m_Picture = std::make_unique<Framebuffer>(s_Screen.width, s_Screen.height);
}

// --- Texture

Texture::Texture(int width, int height, const void *pixels, TextureSetup setup) : m_Width(width), m_Height(height), m_Setup(setup)
{
	if(!s_Context)
		return; // a run without pictures still has textures to pass around
	glGenTextures(1, &m_Id);
	Bind(0);
	// Mixing two of the smaller copies takes a processor twice as long, for little to see.
	int copies = s_Device && s_Device->HasTime() ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR_MIPMAP_NEAREST;
	int shrink = !setup.smooth ? GL_NEAREST : setup.mipmaps ? copies : GL_LINEAR;
	int edge = setup.repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
	glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, shrink);
	glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, setup.smooth ? GL_LINEAR : GL_NEAREST);
	glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, edge);
	glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, edge);
	// Told before the pixels come, so that the driver keeps no room for copies that nobody makes.
	if(setup.levels > 0 || !setup.mipmaps)
		glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, setup.mipmaps ? setup.levels : 0);
	glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
	if(setup.format == PixelFormat::Depth) {
		glTexImage2D(GL_TEXTURE_2D, 0, GL_DEPTH_COMPONENT24, width, height, 0, GL_DEPTH_COMPONENT, GL_UNSIGNED_INT, nullptr);
		glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
		glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL);
	} else if(setup.format == PixelFormat::Alpha) {
		glTexImage2D(GL_TEXTURE_2D, 0, GL_R8, width, height, 0, GL_RED, GL_UNSIGNED_BYTE, pixels);
		const int channels[] = {GL_ONE, GL_ONE, GL_ONE, GL_RED};
		glTexParameteriv(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_RGBA, channels);
	} else {
		glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
	}
	MakeMipmaps();
}

Texture::~Texture()
{
	if(m_Id && !s_Exiting)
		glDeleteTextures(1, &m_Id);
}

void Texture::Update(int x, int y, int width, int height, const void *pixels)
{
	if(!m_Id)
		return;
	Bind(0);
	glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
	GLenum format = m_Setup.format == PixelFormat::Alpha ? GL_RED : GL_RGBA;
	glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, format, GL_UNSIGNED_BYTE, pixels);
}

void Texture::MakeMipmaps()
{
	if(!m_Setup.mipmaps || !m_Id)
		return;
	Bind(0);
	glGenerateMipmap(GL_TEXTURE_2D);
}

void Texture::Bind(int unit) const
{
	glActiveTexture(GL_TEXTURE0 + unit);
	glBindTexture(GL_TEXTURE_2D, m_Id);
}

// --- Shader

Shader::Shader(std::string name, const std::string &vertex, const std::string &fragment) : m_Name(std::move(name))
{
	unsigned first = CompilePart(m_Name, GL_VERTEX_SHADER, vertex);
	unsigned second = CompilePart(m_Name, GL_FRAGMENT_SHADER, fragment);
	m_Id = glCreateProgram();
	glAttachShader(m_Id, first);
	glAttachShader(m_Id, second);
	glLinkProgram(m_Id);
	glDeleteShader(first);
	glDeleteShader(second);
	int done = 0;
	glGetProgramiv(m_Id, GL_LINK_STATUS, &done);
	if(!done) {
		char text[2000] = "";
		glGetProgramInfoLog(m_Id, sizeof(text), nullptr, text);
		LogError("Shader " + m_Name + ": " + text);
	}
	int count = 0;
	glGetProgramiv(m_Id, GL_ACTIVE_UNIFORMS, &count);
	for(int i = 0; i < count; i++) {
		char text[100] = "";
		int size = 0;
		GLenum type = 0;
		glGetActiveUniform(m_Id, unsigned(i), sizeof(text), nullptr, &size, &type, text);
		if(char *bracket = std::strchr(text, '['))
			*bracket = 0;
		int place = glGetUniformLocation(m_Id, text);
		if(place < 0)
			continue; // it lies in a block
		Value::Kind kind = type == GL_FLOAT        ? Value::Number
		                   : type == GL_FLOAT_VEC4 ? Value::Vector
		                   : type == GL_SAMPLER_2D ? Value::Picture
		                                           : Value::Other;
		m_Values.push_back({text, place, kind});
	}
}

Shader::~Shader()
{
	if(!s_Exiting)
		glDeleteProgram(m_Id);
}

void Shader::Use() const { glUseProgram(m_Id); }

int Shader::Find(std::string_view name) const
{
	for(const Value &value : m_Values)
		if(value.name == name)
			return value.place;
	return -1;
}

void Shader::Set(std::string_view name, int value) { glUniform1i(Find(name), value); }
void Shader::Set(std::string_view name, float value) { glUniform1f(Find(name), value); }
void Shader::Set(std::string_view name, Vec2 value) { glUniform2f(Find(name), value.x, value.y); }
void Shader::Set(std::string_view name, Vec3 value) { glUniform3f(Find(name), value.x, value.y, value.z); }
void Shader::Set(std::string_view name, Vec4 value) { glUniform4f(Find(name), value.x, value.y, value.z, value.w); }
void Shader::Set(std::string_view name, const Mat4 &value) { glUniformMatrix4fv(Find(name), 1, GL_FALSE, &value[0][0]); }
void Shader::Set(std::string_view name, const Vec4 *values, int count) { glUniform4fv(Find(name), count, &values[0][0]); }

// --- Geometry

namespace {

// What changes often gets fresh memory, so that nobody waits for the draws that still read the old; and no more
// than it fills, since a software renderer wipes all of it.
void Fill(GLenum target, const void *data, size_t bytes, bool oftenChanged)
{
	glBufferData(target, GLsizeiptr(bytes), data, oftenChanged ? GL_STREAM_DRAW : GL_STATIC_DRAW);
}

void DescribeParts(std::initializer_list<VertexPart> parts, int stride, bool perInstance)
{
	for(const VertexPart &part : parts) {
		if(bool(part.perInstance) != perInstance)
			continue;
		bool bytes = part.kind == VertexPart::Byte;
		glEnableVertexAttribArray(unsigned(part.location));
		glVertexAttribPointer(unsigned(part.location), part.components, bytes ? GL_UNSIGNED_BYTE : GL_FLOAT, bytes, stride,
		                      reinterpret_cast<const void *>(intptr_t(part.offset)));
		glVertexAttribDivisor(unsigned(part.location), perInstance);
	}
}

} // namespace

Geometry::Geometry(std::initializer_list<VertexPart> parts, int stride, int instanceStride)
{
	glGenVertexArrays(1, &m_Array);
	glBindVertexArray(m_Array);
	glGenBuffers(1, &m_Vertices);
	glBindBuffer(GL_ARRAY_BUFFER, m_Vertices);
	DescribeParts(parts, stride, false);
	glGenBuffers(1, &m_Indices);
	glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_Indices);
	if(instanceStride) {
		glGenBuffers(1, &m_Instances);
		glBindBuffer(GL_ARRAY_BUFFER, m_Instances);
		DescribeParts(parts, instanceStride, true);
	}
}

Geometry::~Geometry()
{
	if(s_Exiting)
		return;
	unsigned buffers[] = {m_Vertices, m_Indices, m_Instances};
	glDeleteBuffers(3, buffers);
	glDeleteVertexArrays(1, &m_Array);
}

void Geometry::SetVertices(const void *data, size_t bytes, bool oftenChanged)
{
	glBindBuffer(GL_ARRAY_BUFFER, m_Vertices);
	Fill(GL_ARRAY_BUFFER, data, bytes, oftenChanged);
}

void Geometry::SetIndices(const uint32_t *data, size_t count, bool oftenChanged)
{
	glBindVertexArray(m_Array);
	Fill(GL_ELEMENT_ARRAY_BUFFER, data, count * sizeof(uint32_t), oftenChanged);
	m_IndexCount = count;
}

void Geometry::SetInstances(const void *data, size_t bytes)
{
	glBindBuffer(GL_ARRAY_BUFFER, m_Instances);
	Fill(GL_ARRAY_BUFFER, data, bytes, true);
}

void Geometry::Draw(size_t firstIndex, size_t count) const
{
	if(!count)
		return;
	glBindVertexArray(m_Array);
	glDrawElements(GL_TRIANGLES, int(count), GL_UNSIGNED_INT, reinterpret_cast<const void *>(firstIndex * sizeof(uint32_t)));
	s_Device->m_DrawCalls++;
}

void Geometry::DrawInstances(size_t count) const
{
	if(!count || !m_IndexCount)
		return;
	glBindVertexArray(m_Array);
	glDrawElementsInstanced(GL_TRIANGLES, int(m_IndexCount), GL_UNSIGNED_INT, nullptr, int(count));
	s_Device->m_DrawCalls++;
}

// --- Framebuffer

namespace {

// Some cards, such as those of virtual machines, offer fewer than others or none.
int MostSamples()
{
	static const int most = [] {
		int samples = 1;
		glGetIntegerv(GL_MAX_SAMPLES, &samples);
		return samples;
	}();
	return most;
}

unsigned MakeBuffer(GLenum format, GLenum attachment, int width, int height, int samples)
{
	unsigned buffer = 0;
	glGenRenderbuffers(1, &buffer);
	glBindRenderbuffer(GL_RENDERBUFFER, buffer);
	glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples > 1 ? samples : 0, format, width, height);
	glFramebufferRenderbuffer(GL_FRAMEBUFFER, attachment, GL_RENDERBUFFER, buffer);
	return buffer;
}

} // namespace

Framebuffer::Framebuffer(int width, int height, FramebufferSetup setup) : m_Width(width), m_Height(height)
{
	// Making the smaller copies anew in every frame takes a processor as long as the picture itself.
	bool mipmaps = setup.mipmaps && s_Device && s_Device->HasTime();
	if(setup.color)
		m_Color = std::make_shared<Texture>(width, height, nullptr, TextureSetup{.mipmaps = mipmaps});
	if(!s_Context)
		return;
	glGenFramebuffers(1, &m_Id);
	glBindFramebuffer(GL_FRAMEBUFFER, m_Id);
	if(setup.color) {
		glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, m_Color->Id(), 0);
	} else {
		glDrawBuffer(GL_NONE);
		glReadBuffer(GL_NONE);
	}
	if(setup.readableDepth) {
		m_DepthTexture = std::make_shared<Texture>(width, height, nullptr, TextureSetup{.format = PixelFormat::Depth});
		glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, m_DepthTexture->Id(), 0);
	}
	const int samples = std::min(setup.samples, MostSamples());
	if(samples > 1) {
		glGenFramebuffers(1, &m_Smooth);
		glBindFramebuffer(GL_FRAMEBUFFER, m_Smooth);
		m_SmoothColor = MakeBuffer(GL_RGBA8, GL_COLOR_ATTACHMENT0, width, height, samples);
	}
	if(setup.depth && !setup.readableDepth)
		m_DepthBuffer = MakeBuffer(GL_DEPTH_COMPONENT24, GL_DEPTH_ATTACHMENT, width, height, samples);
	if(glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
		LogError("A picture of " + std::to_string(width) + " x " + std::to_string(height) + " cannot be drawn into");
}

Framebuffer::~Framebuffer()
{
	if(!m_Id || s_Exiting)
		return;
	unsigned frames[] = {m_Id, m_Smooth}, buffers[] = {m_DepthBuffer, m_SmoothColor};
	glDeleteFramebuffers(2, frames);
	glDeleteRenderbuffers(2, buffers);
}

void Framebuffer::Bind() const
{
	glBindFramebuffer(GL_FRAMEBUFFER, m_Smooth ? m_Smooth : m_Id);
	glViewport(0, 0, m_Width, m_Height);
}

void Framebuffer::CopyTo(const Framebuffer &other) const
{
	glDisable(GL_SCISSOR_TEST);
	glBindFramebuffer(GL_READ_FRAMEBUFFER, m_Smooth ? m_Smooth : m_Id);
	glBindFramebuffer(GL_DRAW_FRAMEBUFFER, other.m_Id);
	glBlitFramebuffer(0, 0, m_Width, m_Height, 0, 0, m_Width, m_Height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

void Framebuffer::Resolve() const
{
	if(m_Smooth)
		CopyTo(*this);
	if(m_Color)
		m_Color->MakeMipmaps();
}

std::vector<uint8_t> Framebuffer::Read() const
{
	size_t row = size_t(m_Width) * 4;
	std::vector<uint8_t> upward(row * size_t(m_Height)), pixels(upward.size());
	glBindFramebuffer(GL_FRAMEBUFFER, m_Id);
	glPixelStorei(GL_PACK_ALIGNMENT, 1);
	glReadPixels(0, 0, m_Width, m_Height, GL_RGBA, GL_UNSIGNED_BYTE, upward.data());
	for(size_t from = 0, to = upward.size(); from < upward.size(); from += row)
		std::copy_n(upward.begin() + long(from), row, pixels.begin() + long(to -= row));
	return pixels;
}

// --- Device

namespace {

// Where no window is opened, a graphics card is drawn with whatever the driver is told. The processor is the last choice.
void ChooseLastRenderer()
{
	const char *driver = SDL_GetCurrentVideoDriver();
	if(!driver || driver != std::string_view("offscreen"))
		return;
	using ListDevices = unsigned (*)(int most, void **devices, int *count);
	const auto list = reinterpret_cast<ListDevices>(SDL_GL_GetProcAddress("eglQueryDevicesEXT"));
	int count = 0;
	if(list && list(0, nullptr, &count) && count > 0)
		SDL_SetHint("SDL_HINT_EGL_DEVICE", std::to_string(count - 1).c_str());
}

// Tries again on the processor, for cards that end below OpenGL 3.3.
bool MakeWithoutCard(void *failedContext, const std::function<bool()> &make)
{
	constexpr const char *kWish = "LIBGL_ALWAYS_SOFTWARE"; // read by the driver when the display is opened
	ChooseLastRenderer();
	SDL_GL_DeleteContext(failedContext);
	SDL_QuitSubSystem(SDL_INIT_VIDEO);
	setenv(kWish, "1", 1);
	const bool done = make();
	unsetenv(kWish); // or a browser that the game opens would draw without the card, too
	if(done)
		Log("The graphics card ends below OpenGL 3.3: the processor draws in its place, which is slower");
	return done;
}

} // namespace

Device *Device::Get() { return s_Device; }

bool Device::MakeContext(const DeviceSetup &setup)
{
	if(!setup.window)
		SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
	SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1"); // or an input method's long words would be cut off
	if(SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
		return false;
	if(setup.window && SDL_GetCurrentVideoDriver() == std::string_view("offscreen"))
		LogOnce("no display: the game runs unseen");
	SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
	SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
	SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
	SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0); // the window only shows what was drawn elsewhere
	m_Window = SDL_CreateWindow(setup.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, setup.width, setup.height,
	                            SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
	m_Context = m_Window ? SDL_GL_CreateContext(m_Window) : nullptr;
	if(!m_Context || epoxy_gl_version() < 33)
		return false;
	SDL_StopTextInput(); // or an input method would swallow the game's keys
	SDL_GL_SetSwapInterval(setup.window ? 1 : 0);
	if(setup.window)
		FitWindow(m_Window, setup);
	std::string_view card = reinterpret_cast<const char *>(glGetString(GL_RENDERER));
	m_Software = card.starts_with("llvmpipe") || card.starts_with("softpipe");
	m_Shown = setup.window;
	return true;
}

bool Device::Open(const DeviceSetup &setup)
{
	SetScreen(setup.width, setup.height);
	if(!s_Context) {
		std::unique_ptr<Device> device(new Device);
		auto make = [&] { return device->MakeContext(setup); };
		if(!make() && !MakeWithoutCard(device->m_Context, make)) {
			LogWarning(std::string("There is no OpenGL 3.3 here, so nothing is drawn. ") + SDL_GetError());
			return false;
		}
		s_Context = device.release();
		// The driver clears up after the program; what still lies on the card then is left alone.
		std::atexit([] { s_Device = nullptr, s_Exiting = true; });
	}
	float dpi = 0;
	if(SDL_GetDisplayDPI(0, &dpi, nullptr, nullptr) == 0 && dpi > 0)
		s_Screen.dpi = dpi;
	s_Device = s_Context;
	s_Device->m_EveryFrame = setup.everyFrame;
	s_Device->m_Picture = std::make_unique<Framebuffer>(s_Screen.width, s_Screen.height);
	return true;
}

void Device::Close() { s_Device = nullptr; }

void Device::RequestPicture(std::string file) { m_Requests.push_back(std::move(file)); }

void Device::Finish() { glFinish(); }

void Device::SetState(const DrawState &state)
{
	if(m_StateKnown && state == m_State)
		return;
	m_State = state;
	m_StateKnown = true;
	auto set = [](GLenum what, bool on) { on ? glEnable(what) : glDisable(what); };
	set(GL_BLEND, state.blend != Blend::None);
	// The picture's own opacity grows with what covers it, so that a camera's texture can be laid over others.
	switch(state.blend) {
	case Blend::None:
		break;
	case Blend::Alpha:
		glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
		break;
	case Blend::Premultiplied:
		glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
		break;
	case Blend::Additive:
		glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE, GL_ZERO, GL_ONE);
		break;
	case Blend::Multiply:
		glBlendFuncSeparate(GL_DST_COLOR, GL_ZERO, GL_ZERO, GL_ONE);
		break;
	}
	set(GL_CULL_FACE, state.cull != Cull::None);
	// Front faces run clockwise, as they do in the left-handed world.
	glFrontFace(GL_CW);
	glCullFace(state.cull == Cull::Front ? GL_FRONT : GL_BACK);
	set(GL_DEPTH_TEST, state.depthTest || state.depthWrite);
	glDepthFunc(state.depthTest ? GL_LEQUAL : GL_ALWAYS);
	glDepthMask(state.depthWrite);
}

void Device::SetClip(int x, int y, int width, int height)
{
	glEnable(GL_SCISSOR_TEST);
	glScissor(x, y, std::max(width, 0), std::max(height, 0));
}

void Device::SetClip() { glDisable(GL_SCISSOR_TEST); }

void Device::Clear(const Color *color, bool depth)
{
	if(depth) {
		glDepthMask(true);
		m_StateKnown = false;
	}
	if(color)
		glClearColor(color->r, color->g, color->b, color->a);
	glClear((color ? GL_COLOR_BUFFER_BIT : 0u) | (depth ? GL_DEPTH_BUFFER_BIT : 0u));
}

// The picture takes the window's shape, which is not always the one that was asked for; its short
// side, which the player chose as the resolution, stays.
void Device::FollowWindow()
{
	int width = 0, height = 0;
	if(m_Shown)
		SDL_GL_GetDrawableSize(m_Window, &width, &height);
	s_Minimised = SDL_GetWindowFlags(m_Window) & SDL_WINDOW_MINIMIZED;
	if((width == m_WindowWidth && height == m_WindowHeight) || !width || !height)
		return;
	m_WindowWidth = width;
	m_WindowHeight = height;
	float scale = float(std::min(s_Screen.width, s_Screen.height)) / float(std::min(width, height));
	SetScreenSize(RoundToInt(float(width) * scale), RoundToInt(float(height) * scale));
}

void Device::BeginFrame()
{
	m_DrawCalls = 0;
	if(!DrawsThisFrame())
		return;
	m_StateKnown = false;
}

void Device::Present()
{
	if(!m_Requests.empty()) {
		std::vector<uint8_t> pixels = m_Picture->Read();
		int width = m_Picture->Width(), height = m_Picture->Height();
		for(size_t i = 0; i < pixels.size(); i += 4)
			std::swap(pixels[i], pixels[i + 2]); // cairo takes blue first
		cairo_surface_t *surface =
		        cairo_image_surface_create_for_data(pixels.data(), CAIRO_FORMAT_RGB24, width, height, width * 4);
		for(const std::string &file : m_Requests)
			if(cairo_surface_write_to_png(surface, file.c_str()) != CAIRO_STATUS_SUCCESS)
				LogError("Cannot write the picture " + file);
		cairo_surface_destroy(surface);
		m_Requests.clear();
	}
	if(!m_Shown)
		return;
	int width = 0, height = 0;
	SDL_GL_GetDrawableSize(m_Window, &width, &height);
	glBindFramebuffer(GL_READ_FRAMEBUFFER, m_Picture->m_Id);
	glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
	glBlitFramebuffer(0, 0, m_Picture->Width(), m_Picture->Height(), 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_LINEAR);
	SDL_GL_SwapWindow(m_Window);
}

bool DrawsThisFrame() { return s_Device && ((s_Device->m_EveryFrame && !s_Minimised) || !s_Device->m_Requests.empty()); }

namespace {

void FollowWindow()
{
	if(s_Device)
		s_Device->FollowWindow();
}

void BeginPicture()
{
	if(s_Device)
		s_Device->BeginFrame();
}

void PresentPicture()
{
	if(DrawsThisFrame())
		s_Device->Present();
}

const System followWindow(Phase::Input, -100, &FollowWindow);
const System beginPicture(Phase::Draw, -100, &BeginPicture);
const System presentPicture(Phase::Draw, kDrawPresent, &PresentPicture);

} // namespace

} // namespace engine
