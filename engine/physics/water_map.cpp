/*
 * Turns a flat stretch of water and the triangles of its obstacles into a navigation mesh and a
 * grid of distances to land. The constructor fills the grid first, then builds the mesh tile by
 * tile with Recast and hands each tile to Detour. Path queries snap both ends to the mesh, try a
 * straight line, and only then search and straighten; OffShore reads nothing but the grid.
 */
#include "engine/physics/water_map.h"

#include <algorithm>
#include <cfloat>

#include <DetourNavMesh.h>
#include <DetourNavMeshBuilder.h>
#include <DetourNavMeshQuery.h>
#include <Recast.h>

#include "engine/core/log.h"

namespace engine::detail {
namespace {

// Small tiles keep the polygons of the open sea small, and with them the paths direct.
constexpr int kTileCells = 48;
constexpr int kMaxCorners = 256;
constexpr unsigned short kOpen = 1;

template<class T, void (*Free)(T *)>
struct Freed {
	void operator()(T *thing) const { Free(thing); }
};
using Heightfield = std::unique_ptr<rcHeightfield, Freed<rcHeightfield, rcFreeHeightField>>;
using CompactHeightfield = std::unique_ptr<rcCompactHeightfield, Freed<rcCompactHeightfield, rcFreeCompactHeightfield>>;
using ContourSet = std::unique_ptr<rcContourSet, Freed<rcContourSet, rcFreeContourSet>>;
using PolyMesh = std::unique_ptr<rcPolyMesh, Freed<rcPolyMesh, rcFreePolyMesh>>;

// Makes the polygons of one square of the water.
class TileBuilder {
public:
	// Heights are counted in cells, at most 200 from the water to the highest obstacle. With a top
	// 100 above the water a cell is 0.5 high and m_ShipHeight is 200 + 2 = 202. With clearance 2
	// and cells 0.5 wide the border is 4 + 3 = 7 cells.
	TileBuilder(const WaterMap::Plan &plan, float top)
	    : m_Plan(plan), m_CellHeight(std::max(0.25f, (top - plan.area.center.y) / 200)),
	      m_Border(int(std::ceil(plan.clearance / plan.cellSize)) + 3)
	{
		// The water goes on beneath an island unless a ship is taken to be higher than that.
		m_ShipHeight = int(std::ceil((top - plan.area.center.y) / m_CellHeight)) + 2;
	}

	// The tile's data for Detour; empty where there is no water.
	std::pair<unsigned char *, int> Build(int column, int row)
	{
		float size = kTileCells * m_Plan.cellSize, border = float(m_Border) * m_Plan.cellSize;
		Vec3 corner = m_Plan.area.Min() + Vec3(float(column), 0, float(row)) * size;
		Vec3 min = corner - Vec3(border, m_CellHeight * 2, border);
		Vec3 max = corner + Vec3(size + border, m_CellHeight * float(m_ShipHeight + 4), size + border);

		Heightfield field(rcAllocHeightfield());
		int cells = kTileCells + m_Border * 2;
		rcCreateHeightfield(&m_Context, *field, cells, cells, &min.x, &max.x, m_Plan.cellSize, m_CellHeight);
		AddWater(*field, min, max);
		AddObstacles(*field, min, max);
		// Water with less than m_ShipHeight free above it stops being walkable. As that exceeds
		// the tallest obstacle, this is what cuts out the water beneath a face.
		rcFilterWalkableLowHeightSpans(&m_Context, m_ShipHeight, *field);

		CompactHeightfield water(rcAllocCompactHeightfield());
		rcBuildCompactHeightfield(&m_Context, m_ShipHeight, 0, *field, *water);
		// Pulls the water back from the coasts by the clearance, so that a path for a ship's
		// middle keeps its sides off the land. The edge of the grid is eaten away as well, which
		// is why m_Border is three cells wider than this.
		rcErodeWalkableArea(&m_Context, int(std::ceil(m_Plan.clearance / m_Plan.cellSize)), *water);
		rcBuildRegionsMonotone(&m_Context, *water, m_Border, 0, 0);

		ContourSet coasts(rcAllocContourSet());
		rcBuildContours(&m_Context, *water, 1, 0, *coasts);
		PolyMesh polygons(rcAllocPolyMesh());
		rcBuildPolyMesh(&m_Context, *coasts, 6, *polygons);
		return polygons->npolys ? Pack(*polygons, column, row) : std::pair<unsigned char *, int>();
	}

private:
	// The water reaches beyond the area, so that its edge is not taken for a coast.
	void AddWater(rcHeightfield &field, Vec3 min, Vec3 max)
	{
		float y = m_Plan.area.center.y;
		Vec3 corners[4] = {{min.x, y, min.z}, {min.x, y, max.z}, {max.x, y, max.z}, {max.x, y, min.z}};
		rcRasterizeTriangle(&m_Context, &corners[0].x, &corners[1].x, &corners[2].x, RC_WALKABLE_AREA, field, 0);
		rcRasterizeTriangle(&m_Context, &corners[0].x, &corners[2].x, &corners[3].x, RC_WALKABLE_AREA, field, 0);
	}

	void AddObstacles(rcHeightfield &field, Vec3 min, Vec3 max)
	{
		const std::vector<Vec3> &faces = m_Plan.obstacles;
		for(size_t i = 0; i + 2 < faces.size(); i += 3) {
			Vec3 low = glm::min(faces[i], glm::min(faces[i + 1], faces[i + 2]));
			Vec3 high = glm::max(faces[i], glm::max(faces[i + 1], faces[i + 2]));
			bool outside = low.x > max.x || low.z > max.z || high.x < min.x || high.z < min.z;
			if(!outside && high.y > m_Plan.area.center.y)
				rcRasterizeTriangle(&m_Context, &faces[i].x, &faces[i + 1].x, &faces[i + 2].x, RC_NULL_AREA, field, 0);
		}
	}

	std::pair<unsigned char *, int> Pack(rcPolyMesh &polygons, int column, int row)
	{
		// Detour's default filter passes only polygons with at least one flag set, so a polygon
		// left at 0 would never be found.
		std::fill_n(polygons.flags, polygons.npolys, kOpen);
		dtNavMeshCreateParams params{};
		params.verts = polygons.verts;
		params.vertCount = polygons.nverts;
		params.polys = polygons.polys;
		params.polyAreas = polygons.areas;
		params.polyFlags = polygons.flags;
		params.polyCount = polygons.npolys;
		params.nvp = polygons.nvp;
		params.tileX = column;
		params.tileY = row;
		rcVcopy(params.bmin, polygons.bmin);
		rcVcopy(params.bmax, polygons.bmax);
		params.walkableHeight = 1;
		params.walkableClimb = m_CellHeight * 2;
		params.cs = m_Plan.cellSize;
		params.ch = m_CellHeight;
		params.buildBvTree = true;
		unsigned char *data = nullptr;
		int size = 0;
		dtCreateNavMeshData(&params, &data, &size);
		return {data, size};
	}

	const WaterMap::Plan &m_Plan;
	float m_CellHeight;
	int m_Border;
	int m_ShipHeight = 0;
	rcContext m_Context{false};
};

const dtQueryFilter &AnyWater()
{
	static const dtQueryFilter filter;
	return filter;
}

} // namespace

WaterMap::WaterMap(const Plan &plan)
    : m_Height(plan.area.center.y), m_Reach(plan.area.Radius() * 2), m_Mesh(dtAllocNavMesh(), dtFreeNavMesh),
      m_Query(dtAllocNavMeshQuery(), dtFreeNavMeshQuery), m_Corner(plan.area.Min()), m_CellSize(plan.cellSize),
      m_Columns(int(std::ceil(plan.area.Size().x / plan.cellSize))), m_Rows(int(std::ceil(plan.area.Size().z / plan.cellSize)))
{
	MeasureOffShore(plan);
	float tileSize = kTileCells * plan.cellSize;
	int columns = int(std::ceil(plan.area.Size().x / tileSize)), rows = int(std::ceil(plan.area.Size().z / tileSize));
	dtNavMeshParams params{};
	Vec3 origin = plan.area.Min();
	rcVcopy(params.orig, &origin.x);
	params.tileWidth = params.tileHeight = tileSize;
	// Detour packs tile, polygon and a salt of at least ten bits into a 32-bit reference. With ten
	// bits for polygons, twelve remain for tiles, so init refuses more than 4096. A map of 5 x 3
	// tiles asks for 16.
	params.maxTiles = int(std::bit_ceil(unsigned(columns * rows)));
	params.maxPolys = 1 << 10;
	if(dtStatusFailed(m_Mesh->init(&params))) {
		LogError("a navigation surface of " + std::to_string(columns) + " x " + std::to_string(rows) + " tiles is too large");
		return;
	}

	float top = m_Height;
	for(Vec3 corner : plan.obstacles)
		top = std::max(top, corner.y);
	TileBuilder builder(plan, top);
	for(int row = 0; row < rows; row++) {
		for(int column = 0; column < columns; column++) {
			auto [data, size] = builder.Build(column, row);
			if(data && dtStatusFailed(m_Mesh->addTile(data, size, DT_TILE_FREE_DATA, 0, nullptr)))
				dtFree(data);
		}
	}
	m_Query->init(m_Mesh.get(), 2048);
}

WaterMap::~WaterMap() = default;

// Marks the land, then lets the distances grow from it, first towards the far corner and then back.
void WaterMap::MeasureOffShore(const Plan &plan)
{
	constexpr float kDiagonal = 1.41421356f, kFinest = 0.25f;
	Vec3 min = plan.area.Min() + Vec3(0, 0.01f, 0), max = plan.area.Max(); // what lies under water is not seen
	for(Vec3 corner : plan.obstacles)
		max.y = std::max(max.y, corner.y);
	rcContext context(false);
	Heightfield land(rcAllocHeightfield());
	rcCreateHeightfield(&context, *land, m_Columns, m_Rows, &min.x, &max.x, m_CellSize,
	                    std::max(kFinest, (max.y - min.y) / 1000));
	for(size_t i = 0; i + 2 < plan.obstacles.size(); i += 3)
		rcRasterizeTriangle(&context, &plan.obstacles[i].x, &plan.obstacles[i + 1].x, &plan.obstacles[i + 2].x, RC_NULL_AREA,
		                    *land, 0);
	m_OffShore.resize(size_t(m_Columns * m_Rows));
	// The distances only shrink from here, so m_Reach is the answer everywhere on a map without
	// land.
	for(size_t cell = 0; cell < m_OffShore.size(); cell++)
		m_OffShore[cell] = land->spans[cell] ? 0 : m_Reach;

	// Lowers a cell's distance to the best of four neighbours plus the way to them. They lie
	// behind the cell as seen along step, so the pass has already been there; another loop order
	// would break that. With cells of 1, a cell three columns and one row from land gets 1.41 + 2
	// = 3.41, where the true distance is 3.16.
	auto grow = [&](int column, int row, int step) {
		float &distance = m_OffShore[size_t(row * m_Columns + column)];
		auto from = [&](int aside, int back, float way) {
			const int x = column - aside * step, z = row - back * step;
			if(x >= 0 && x < m_Columns && z >= 0 && z < m_Rows)
				distance = std::min(distance, m_OffShore[size_t(z * m_Columns + x)] + way * m_CellSize);
		};
		from(1, 0, 1);
		from(0, 1, 1);
		from(1, 1, kDiagonal);
		from(-1, 1, kDiagonal);
	};
	for(int row = 0; row < m_Rows; row++)
		for(int column = 0; column < m_Columns; column++)
			grow(column, row, 1);
	for(int row = m_Rows - 1; row >= 0; row--)
		for(int column = m_Columns - 1; column >= 0; column--)
			grow(column, row, -1);
}

float WaterMap::OffShore(Vec3 point) const
{
	const Vec3 cell = (point - m_Corner) / m_CellSize - 0.5f; // from the middle of the first
	const float x = std::clamp(cell.x, 0.f, float(m_Columns - 1)), z = std::clamp(cell.z, 0.f, float(m_Rows - 1));
	// Stops one short of the last cell, as the mix reads the next column and row too. With 10
	// columns and x = 9, column is 8 and aside is 1, which gives cell 9 in full.
	const int column = std::min(int(x), m_Columns - 2), row = std::min(int(z), m_Rows - 2);
	const float *near = &m_OffShore[size_t(row * m_Columns + column)], *far = near + m_Columns;
	const float aside = x - float(column), ahead = z - float(row);
	return glm::mix(glm::mix(near[0], near[1], aside), glm::mix(far[0], far[1], aside), ahead);
}

WaterMap::Place WaterMap::Find(Vec3 point) const
{
	point.y = m_Height;
	Place place;
	// Most points lie on the water. What is found in a larger box counts only if no nearer
	// point can lie outside of it.
	for(float reach : {1.f, 32.f, m_Reach + glm::length(point)}) {
		Vec3 box(reach, 8, reach);
		m_Query->findNearestPoly(&point.x, &box.x, &AnyWater(), &place.polygon, &place.point.x);
		place.point.y = m_Height;
		// The box is square but the test is a circle. With reach 32, a find 30 aside and 30 ahead
		// is 42 away, and a nearer point could lie just outside the box, so the next one is tried.
		if(place.polygon && glm::distance(place.point, point) <= reach)
			return place;
	}
	return place;
}

bool WaterMap::Nearest(Vec3 point, Vec3 &nearest) const
{
	Place place = Find(point);
	// Written even when no water was found, so the result has to be checked before the point is
	// used.
	nearest = place.point;
	return place.polygon != 0;
}

bool WaterMap::IsClear(const Place &from, Vec3 to) const
{
	// A ray that meets no edge of the mesh sets this to FLT_MAX; otherwise it is the fraction of
	// the way to the hit.
	float reached = 0;
	Vec3 normal;
	int count = 0;
	m_Query->raycast(from.polygon, &from.point.x, &to.x, &AnyWater(), &reached, &normal.x, nullptr, &count, 0);
	return reached == FLT_MAX;
}

void WaterMap::FindPath(Vec3 from, Vec3 to, std::vector<Vec3> &corners) const
{
	corners.clear();
	Place start = Find(from), end = Find(to);
	if(!start.polygon || !end.polygon)
		return;
	corners.push_back(start.point);
	if(IsClear(start, end.point)) {
		corners.push_back(end.point);
		return;
	}

	dtPolyRef polygons[kMaxCorners];
	int count = 0;
	// When the goal is out of reach, or the corridor is longer than kMaxCorners polygons, the last
	// entry is not the goal's polygon and the end point is moved onto it below.
	m_Query->findPath(start.polygon, end.polygon, &start.point.x, &end.point.x, &AnyWater(), polygons, &count, kMaxCorners);
	if(count == 0)
		return;
	// Another basin: as near as one can get.
	if(polygons[count - 1] != end.polygon)
		m_Query->closestPointOnPoly(polygons[count - 1], &end.point.x, &end.point.x, nullptr);

	Vec3 points[kMaxCorners];
	dtPolyRef entered[kMaxCorners];
	// count goes in as the number of polygons and comes out as the number of corners. Detour gives
	// the final corner polygon 0; Straighten casts no ray from that one.
	m_Query->findStraightPath(&start.point.x, &end.point.x, polygons, count, &points[0].x, nullptr, entered, &count, kMaxCorners);
	static std::vector<Place> places; // keeps its room from one path to the next
	places.clear();
	for(int i = 0; i < count; i++)
		places.push_back({entered[i], Vec3(points[i].x, m_Height, points[i].z)});
	Straighten(places);
	for(size_t i = 1; i < places.size(); i++)
		corners.push_back(places[i].point);
}

void WaterMap::Straighten(std::vector<Place> &corners) const
{
	// i moves on only when the view is blocked. Of corners A, B, C, D, if A sees C then B goes and
	// A tries D next; each turn removes a corner or advances, so the loop ends.
	for(size_t i = 0; i + 2 < corners.size();) {
		if(IsClear(corners[i], corners[i + 2].point))
			corners.erase(corners.begin() + std::ptrdiff_t(i) + 1);
		else
			i++;
	}
}

} // namespace engine::detail
