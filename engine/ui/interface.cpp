#include "engine/ui/interface.h"

#include <algorithm>
#include <map>

#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/world.h"
#include "engine/draw/device.h"
#include "engine/draw/frame.h"
#include "engine/draw/mesh.h"
#include "engine/draw/picture.h"
#include "engine/ui/atlas.h"
#include "engine/ui/controls.h"

namespace engine {
namespace {

void FitCanvases() { Interface::Get().FitCanvases(); }
void PrepareInterface() { Interface::Get().BeginFrame(); }
void DrawInterface() { Interface::Get().Draw(); }
void ResetInterface() { Interface::Get().Reset(); }

const System s_Fit(Phase::Input, -90, &FitCanvases, nullptr, &ResetInterface);
// Before the cameras: elements that show what one sees give it a picture to draw into.
const System s_Prepare(Phase::Draw, kDrawCameras - 1, &PrepareInterface);
const System s_Draw(Phase::Draw, kDrawInterface, &DrawInterface);

// What a component means for the list, found out once a class.
enum class Kind : char { Unknown, Other, Canvas, Group, Mask, Receiver, Graphic, Control, Renderer };

Kind KindOf(Component &component)
{
	static std::vector<Kind> kinds;
	auto id = size_t(component.GetType().id);
	if(id >= kinds.size())
		kinds.resize(id + 64, Kind::Unknown);
	if(kinds[id] == Kind::Unknown)
		kinds[id] = dynamic_cast<Canvas *>(&component)          ? Kind::Canvas
		            : dynamic_cast<CanvasGroup *>(&component)   ? Kind::Group
		            : dynamic_cast<Mask *>(&component)          ? Kind::Mask
		            : dynamic_cast<TouchReceiver *>(&component) ? Kind::Receiver
		            : dynamic_cast<Graphic *>(&component)       ? Kind::Graphic
		            : dynamic_cast<Control *>(&component)       ? Kind::Control
		            : dynamic_cast<Renderer *>(&component)      ? Kind::Renderer
		                                                        : Kind::Other;
	return kinds[id];
}

const char *const kVertexShader = R"(
layout(location = 0) in vec2 aPosition;
layout(location = 1) in vec2 aUv;
layout(location = 2) in vec4 aColor;
uniform vec2 uScreen;
out vec2 vUv;
out vec4 vColor;
void main()
{
	vUv = aUv;
	vColor = aColor;
	gl_Position = vec4(aPosition / uScreen * 2.0 - 1.0, 0.0, 1.0);
}
)";

const char *const kFragmentShader = R"(
in vec2 vUv;
in vec4 vColor;
uniform sampler2D uTexture;
out vec4 oColor;
void main()
{
	oColor = texture(uTexture, vUv) * vColor;
}
)";

} // namespace

Interface &Interface::Get()
{
	static Interface interface;
	return interface;
}

Interface::~Interface() = default;

void Interface::Join(Canvas &canvas)
{
	m_Canvases.push_back(&canvas);
	StructureChanged();
}

void Interface::Leave(Canvas &canvas)
{
	std::erase(m_Canvases, &canvas);
	StructureChanged();
}

void Interface::Reset()
{
	m_Canvases.clear();
	m_Layers.clear();
	m_Masks.clear();
	m_Elements.clear();
	m_Placed.clear();
	m_Renderers.clear();
	m_StructureStale = m_LookStale = true;
	m_Screen = Vec2(0);
	m_FramesDrawn = 0;
	m_Batches.clear();
	m_Geometry = nullptr;
	m_Shader = nullptr;
	SetWorldHidden(false);
	Atlas::Get().Clear();
}

void Interface::FitCanvases()
{
	Vec2 screen(GetScreen().width, GetScreen().height);
	if(screen == m_Screen)
		return;
	m_Screen = screen;
	LookChanged();
	for(Canvas *canvas : m_Canvases)
		canvas->Fit();
}

// --- The list of what is seen.

namespace {

// Sibling numbers from the root down: their order is that of the tree.
std::vector<size_t> PlaceInTree(const Object &object, const std::vector<Obj> &roots)
{
	std::vector<size_t> place;
	const Object *at = &object;
	for(; at->GetParent(); at = at->GetParent())
		place.push_back(size_t(at->GetSiblingIndex()));
	place.push_back(size_t(std::find(roots.begin(), roots.end(), at) - roots.begin()));
	std::reverse(place.begin(), place.end());
	return place;
}

} // namespace

const std::vector<Interface::Element> &Interface::Elements()
{
	if(m_StructureStale)
		Collect();
	return m_Elements;
}

void Interface::Collect()
{
	m_StructureStale = false;
	m_LookStale = true;
	m_Masks.clear();
	m_Layers.clear();
	// Of the same order, the later one in the tree lies on top, whichever was shown first.
	std::map<std::vector<size_t>, Canvas *> canvases;
	const std::vector<Obj> roots = World::Get().AllRoots();
	for(Canvas *canvas : m_Canvases)
		if(!canvas->IsNested())
			canvases.emplace(PlaceInTree(canvas->GetObject(), roots), canvas);
	for(const auto &[place, canvas] : canvases)
		m_Layers.push_back({&canvas->GetObject(), {}, canvas->GetOrder(), {}, {}});
	// Canvases with an order of their own join the list while it is walked.
	for(size_t i = 0; i < m_Layers.size(); i++)
		Collect(*m_Layers[i].object, m_Layers[i].branch, i, true);

	std::vector<const Layer *> order;
	for(const Layer &layer : m_Layers)
		order.push_back(&layer);
	std::stable_sort(order.begin(), order.end(), [](const Layer *a, const Layer *b) { return a->order < b->order; });
	m_Elements.clear();
	m_Placed.clear();
	for(const Layer *layer : order) {
		for(const Placed &placed : layer->renderers)
			m_Placed.push_back({placed.renderer, placed.element + m_Elements.size(), placed.mask});
		m_Elements.insert(m_Elements.end(), layer->elements.begin(), layer->elements.end());
	}
}

void Interface::Collect(Object &object, Branch branch, size_t layer, bool isLayer)
{
	if(!object.IsActive() || object.IsDestroyed())
		return;
	const Branch above = branch;
	bool isMask = false, hasGraphic = false;
	Renderer *renderer = nullptr;
	for(Component *component : object.Components()) {
		Kind kind = component->IsDestroyed() ? Kind::Other : KindOf(*component);
		if(kind == Kind::Receiver)
			branch.receives = above.receives && component->IsEnabled();
		if(kind == Kind::Canvas) {
			auto &canvas = static_cast<Canvas &>(*component);
			if(!canvas.IsEnabled())
				return;
			if(!isLayer && canvas.GetOrder() != 0) {
				m_Layers.push_back({&object, above, canvas.GetOrder(), {}, {}});
				m_Layers.back().branch.mask = -1; // as the open list of a control in a scrolled view
				return;
			}
		}
		if(!component->IsEnabled())
			continue;
		isMask |= kind == Kind::Mask;
		hasGraphic |= kind == Kind::Graphic;
		if(kind == Kind::Renderer)
			renderer = static_cast<Renderer *>(component);
		if(kind == Kind::Group) {
			auto &group = static_cast<CanvasGroup &>(*component);
			bool alone = group.IgnoresParents();
			branch.alpha = (alone ? 1 : above.alpha) * group.GetAlpha();
			branch.touches = (alone || above.touches) && group.ReceivesTouches();
			branch.interactable = (alone || above.interactable) && group.IsInteractable();
		}
	}
	if(hasGraphic) {
		for(Component *component : object.Components()) {
			if(component->IsDestroyed())
				continue;
			Kind kind = KindOf(*component);
			if(kind == Kind::Graphic && component->IsEnabled())
				m_Layers[layer].elements.push_back(
				        {static_cast<Graphic *>(component), branch.alpha, branch.mask, branch.touches && branch.receives});
			else if(kind == Kind::Control)
				static_cast<Control *>(component)->ShowState(branch.interactable);
		}
	}
	if(renderer && branch.alpha > 0)
		m_Layers[layer].renderers.push_back({renderer, m_Layers[layer].elements.size(), branch.mask});
	if(isMask && object.Layout()) {
		m_Masks.push_back({object.Layout(), branch.mask, {}});
		branch.mask = int(m_Masks.size()) - 1;
	}
	for(int i = 0; i < object.ChildCount(); i++)
		if(Object *child = object.GetChild(i))
			Collect(*child, branch, layer, false);
}

bool Interface::IsUnmasked(const Element &element, Vec2 screenPoint) const
{
	for(int mask = element.mask; mask >= 0; mask = m_Masks[size_t(mask)].outer)
		if(!m_Masks[size_t(mask)].area->ContainsScreen(screenPoint))
			return false;
	return true;
}

// --- Drawing.

// They come and go without a word to the interface.
void Interface::FindRenderers()
{
	static std::vector<Renderer *> found;
	found.clear();
	for(Renderer *renderer : Renderer::All())
		if(LayoutRect::Holds(&renderer->GetObject()))
			found.push_back(renderer);
	if(found == m_Renderers)
		return;
	m_Renderers = found;
	StructureChanged();
}

// A list of ships would hold its screen up for a tenth of a second, so their portraits come a few in each frame.
// A run that draws only now and then needs all of them in the picture that it takes.
void Interface::BeginFrame()
{
	constexpr int kPortraitsPerFrame = 4, kFramesOfAFilm = 3;
	m_FramesDrawn = DrawsThisFrame() ? std::min(m_FramesDrawn + 1, kFramesOfAFilm) : 0;
	m_Portraits = m_FramesDrawn == kFramesOfAFilm ? kPortraitsPerFrame : std::numeric_limits<int>::max();
	if(m_FramesDrawn > 0)
		Prepare();
}

void Interface::Prepare()
{
	FindRenderers();
	Elements();
	unsigned moves = LayoutRect::CountMoves();
	Atlas::Get().GetTexture();
	// Text in the world may have made the atlas start over since.
	if(!m_LookStale && moves == m_Moves && m_AtlasGeneration == Atlas::Get().Generation())
		return;
	m_LookStale = false;
	m_Moves = moves;
	// Pictures that an element needs are drawn together, then it is painted again. When
	// the atlas had to start over, all are.
	for(int attempt = 0; attempt < 3 && PaintStale(); attempt++)
		Atlas::Get().DrawPictures(m_Portraits);
	if(m_Portraits == 0)
		m_LookStale = true;
	m_AtlasGeneration = Atlas::Get().Generation();
	Assemble();
	Upload();
}

void Interface::Draw()
{
	if(!DrawsThisFrame())
		return;
	Prepare();
	for(const Batch &batch : m_Batches)
		batch.renderers.empty() ? DrawQuads(batch) : DrawRenderers(batch);
	Device::Get()->SetClip();
}

void Interface::DrawQuads(const Batch &batch)
{
	Device &device = *Device::Get();
	device.Picture().Bind();
	device.SetClip();
	device.SetState({.blend = Blend::Premultiplied});
	m_Shader->Use();
	m_Shader->Set("uScreen", Vec2(GetScreen().width, GetScreen().height));
	m_Shader->Set("uTexture", 0);
	(batch.texture ? batch.texture : Atlas::Get().GetTexture())->Bind(0);
	m_Geometry->Draw(batch.firstQuad * 6, batch.quads * 6);
}

// A unit of the world is a pixel there.
void Interface::DrawRenderers(const Batch &batch)
{
	constexpr float kDepth = 1000;
	Vec2 screen(GetScreen().width, GetScreen().height);
	View view;
	view.worldToView = glm::scale(Mat4(1), Vec3(1, 1, -1));
	view.projection = glm::ortho(0.f, screen.x, 0.f, screen.y, -kDepth, kDepth);
	view.eye = {screen / 2.f, -kDepth};
	view.farPlane = 2 * kDepth;
	view.pixelHeight = GetScreen().height;
	Device::Get()->Picture().Bind();
	if(batch.mask >= 0) {
		const Rect &box = m_Masks[size_t(batch.mask)].box;
		Device::Get()->SetClip(int(box.x), int(box.y), int(box.width), int(box.height));
	} else
		Device::Get()->SetClip();
	DrawOver(view, batch.renderers);
}

namespace {

bool IsTurned(const Object &object)
{
	const Mat4 &matrix = object.GetMatrix();
	return matrix[0].y != 0 || matrix[1].x != 0;
}

} // namespace

// Whether something has to be painted once more.
bool Interface::PaintStale()
{
	bool again = false;
	int generation = Atlas::Get().Generation();
	for(const Element &element : m_Elements) {
		Graphic &graphic = *element.graphic;
		const Painted *painted = graphic.m_Painted.get();
		float scale = graphic.GetObject().GetScale().x;
		bool stale = !painted || graphic.m_PaintedStale || painted->size != graphic.Layout().GetSize() || !painted->complete ||
		             painted->turned != IsTurned(graphic.GetObject()) ||
		             (painted->generation != Atlas::Get().Generation() && !painted->vertices.empty());
		// While an element grows or shrinks its pixels are stretched; they are made anew when it rests or has changed much.
		if(!stale && scale != painted->scale && scale > 0) {
			stale = scale == painted->seenScale || scale > painted->scale * 1.3f || scale < painted->scale * 0.7f;
			graphic.m_Painted->seenScale = scale;
			m_LookStale = true;
		}
		if(!stale)
			continue;
		again |= !Paint(graphic, scale);
	}
	return again || Atlas::Get().Generation() != generation;
}

// False when a picture was missing.
bool Interface::Paint(Graphic &graphic, float scale)
{
	// Its own place is used again, one that copies share is left to them.
	if(graphic.m_Painted.use_count() != 1)
		graphic.m_Painted = std::make_shared<Painted>();
	Painted &painted = *graphic.m_Painted;
	std::vector<UiVertex> vertices = std::move(painted.vertices);
	vertices.clear();
	painted = {};
	painted.vertices = std::move(vertices);
	painted.size = graphic.Layout().GetSize();
	painted.scale = painted.seenScale = scale;
	painted.turned = IsTurned(graphic.GetObject());
	painted.generation = Atlas::Get().Generation(); // if it starts over on the way, what was painted until then is stale
	Painter painter(painted, std::max(scale, 0.01f));
	graphic.Paint(painter);
	graphic.m_PaintedStale = false;
	return painted.complete;
}

namespace {

// The library's own takes a call for each number.
Vec2 Floor(Vec2 point)
{
	glm::ivec2 whole(point);
	return {float(whole.x - (point.x < float(whole.x))), float(whole.y - (point.y < float(whole.y)))};
}

// Cuts a convex shape at one side of the box.
void Cut(std::vector<UiVertex> &shape, int axis, float limit, bool keepAbove)
{
	static std::vector<UiVertex> kept;
	kept.clear();
	auto depth = [&](const UiVertex &vertex) { return (vertex.position[axis] - limit) * (keepAbove ? 1.f : -1.f); };
	for(size_t i = 0; i < shape.size(); i++) {
		const UiVertex &a = shape[i], &b = shape[(i + 1) % shape.size()];
		float depthA = depth(a), depthB = depth(b);
		if(depthA >= 0)
			kept.push_back(a);
		if((depthA >= 0) != (depthB >= 0)) {
			float t = depthA / (depthA - depthB);
			kept.push_back({a.position + (b.position - a.position) * t, a.uv + (b.uv - a.uv) * t, a.color});
		}
	}
	shape.swap(kept);
}

// Cuts the quad before `end` and answers where its remains end. A cut quad has up to eight
// corners; they are written as several, for which room is made.
size_t ClipQuad(std::vector<UiVertex> &vertices, size_t end, const Rect &box)
{
	const UiVertex *quad = &vertices[end - 4];
	Vec2 low = quad[0].position, high = low;
	for(int i = 1; i < 4; i++) {
		low = glm::min(low, quad[i].position);
		high = glm::max(high, quad[i].position);
	}
	if(low.x >= box.x && low.y >= box.y && high.x <= box.Max().x && high.y <= box.Max().y)
		return end;
	end -= 4;
	if(high.x <= box.x || high.y <= box.y || low.x >= box.Max().x || low.y >= box.Max().y)
		return end;
	static std::vector<UiVertex> shape, remains;
	shape.assign(quad, quad + 4);
	Cut(shape, 0, box.x, true);
	Cut(shape, 1, box.y, true);
	Cut(shape, 0, box.Max().x, false);
	Cut(shape, 1, box.Max().y, false);
	remains.clear();
	for(size_t i = 1; i + 1 < shape.size(); i += 2)
		for(size_t corner : {size_t(0), i, i + 1, std::min(i + 2, shape.size() - 1)})
			remains.push_back(shape[corner]);
	if(remains.size() > 4)
		vertices.resize(vertices.size() + remains.size() - 4);
	std::copy(remains.begin(), remains.end(), vertices.begin() + std::ptrdiff_t(end));
	return end + remains.size();
}

// Whether that quad is a plain colour through which nothing shows, all over the screen.
bool HidesAll(const UiVertex *quad)
{
	const Vec2 white = Atlas::Get().White(), screen(GetScreen().width, GetScreen().height);
	return quad[0].position.x <= 0 && quad[0].position.y <= 0 && quad[1].position.x <= 0 && quad[1].position.y >= screen.y &&
	       quad[2].position.x >= screen.x && quad[2].position.y >= screen.y && quad[3].position.x >= screen.x &&
	       quad[3].position.y <= 0 &&
	       std::all_of(quad, quad + 4, [&](const UiVertex &corner) { return corner.uv == white && corner.color >> 24 == 255; });
}

} // namespace

void Interface::Assemble()
{
	m_Vertices.clear();
	m_Batches.clear();
	Rect screen{0, 0, float(GetScreen().width), float(GetScreen().height)};
	for(MaskArea &mask : m_Masks)
		mask.box = mask.area->GetScreenRect().Overlap(mask.outer < 0 ? screen : m_Masks[size_t(mask.outer)].box);
	m_NextPlaced = 0;
	SetWorldHidden(false);
	for(size_t i = 0; i < m_Elements.size(); i++) {
		AssembleRenderers(i);
		Assemble(m_Elements[i]);
	}
	AssembleRenderers(m_Elements.size());
}

// Those whose place comes before that element.
void Interface::AssembleRenderers(size_t element)
{
	for(; m_NextPlaced < m_Placed.size() && m_Placed[m_NextPlaced].element <= element; m_NextPlaced++) {
		const Placed &placed = m_Placed[m_NextPlaced];
		if(m_Batches.empty() || m_Batches.back().renderers.empty() || m_Batches.back().mask != placed.mask)
			m_Batches.push_back({nullptr, 0, 0, {}, placed.mask});
		m_Batches.back().renderers.push_back(placed.renderer);
	}
}

void Interface::Assemble(const Element &element)
{
	const Graphic &graphic = *element.graphic;
	const Painted &painted = *graphic.m_Painted;
	const Color color = (painted.colored ? Color() : graphic.color) * graphic.m_Tint;
	const float alpha = color.a * element.alpha;
	const uint32_t packed = PackPremultiplied(color.WithAlpha(alpha));
	if(painted.vertices.empty() || packed >> 24 == 0)
		return;
	Assemble(element, packed);
	// Drawn once more in a colour that covers nothing, it only adds light.
	constexpr float kLight = 0.14f;
	if(const float light = kLight * alpha; graphic.m_Lit)
		Assemble(element, PackColor({light, light, light, 0}));
}

void Interface::Assemble(const Element &element, uint32_t packed)
{
	const Graphic &graphic = *element.graphic;
	const Painted &painted = *graphic.m_Painted;

	if(m_Batches.empty() || m_Batches.back().texture != painted.texture || !m_Batches.back().renderers.empty())
		m_Batches.push_back({painted.texture, m_Vertices.size() / 4, 0, {}, -1});
	const Mat4 &matrix = graphic.GetObject().GetMatrix();
	Vec2 x(matrix[0]), y(matrix[1]), origin(matrix[3]);
	bool snap = painted.snap && !painted.turned;
	const Rect *box = element.mask < 0 ? nullptr : &m_Masks[size_t(element.mask)].box;
	auto put = [&](UiVertex &target, const UiVertex &source) {
		Vec2 place = origin + x * source.position.x + y * source.position.y;
		// A little off the half, where the smallest error would tear the corners of one line apart.
		target = {snap ? Floor(place + 0.51f) : place, source.uv, MultiplyPacked(source.color, packed)};
	};
	const std::vector<UiVertex> &own = painted.vertices;
	const size_t first = m_Vertices.size();
	size_t end = first;
	m_Vertices.resize(end + own.size());
	for(size_t i = 0; i < own.size(); i += 4) {
		for(size_t corner = 0; corner < 4; corner++)
			put(m_Vertices[end + corner], own[i + corner]);
		end += 4;
		if(box)
			end = ClipQuad(m_Vertices, end, *box);
	}
	m_Vertices.resize(end);
	// A page that fills the screen saves drawing the pages and the world beneath it.
	if(end > first && !painted.texture && HidesAll(&m_Vertices[first])) {
		m_Vertices.erase(m_Vertices.begin(), m_Vertices.begin() + std::ptrdiff_t(first));
		m_Batches.assign(1, {nullptr, 0, 0, {}, -1});
		SetWorldHidden(true);
	}
	m_Batches.back().quads = m_Vertices.size() / 4 - m_Batches.back().firstQuad;
}

void Interface::Upload()
{
	if(!m_Geometry) {
		m_Geometry = std::make_unique<Geometry>(
		        std::initializer_list<VertexPart>{{0, 2, VertexPart::Float, offsetof(UiVertex, position)},
		                                          {1, 2, VertexPart::Float, offsetof(UiVertex, uv)},
		                                          {2, 4, VertexPart::Byte, offsetof(UiVertex, color)}},
		        int(sizeof(UiVertex)));
		m_Shader = std::make_unique<Shader>("interface", kVertexShader, kFragmentShader);
		m_IndexedQuads = 0;
	}
	size_t quads = m_Vertices.size() / 4;
	if(quads > m_IndexedQuads) {
		m_IndexedQuads = quads * 2;
		std::vector<uint32_t> indices;
		indices.reserve(m_IndexedQuads * 6);
		for(uint32_t first = 0; first < m_IndexedQuads * 4; first += 4)
			for(uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u})
				indices.push_back(first + corner);
		m_Geometry->SetIndices(indices.data(), indices.size());
	}
	m_Geometry->SetVertices(m_Vertices.data(), m_Vertices.size() * sizeof(UiVertex), true);
}

} // namespace engine
