/*
 * Joins the graphics of a canvas into one mesh with as few parts as the drawing order allows.
 * Build moves each visible graphic's corners into canvas space, drops those outside their mask and
 * notes a key and bounds for each that stays. SendCorners passes the corner data on, then
 * SendBatches lets AssignBatches number the parts and fills in indices, materials and values. The
 * corner lists have to stay equally long throughout, as one index serves them all.
 */
#include "engine/ui/CanvasMesh.h"

#include <cmath>

#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"

namespace engine {

namespace {

// Neighbours that share an edge do not cover one another.
constexpr float Touching = 0.01f;
// So far back a thing looks for a batch that it can join.
constexpr std::size_t BatchesLookedAt = 32;

const Property MainTexture("_MainTex");
const Property ClipRect("_ClipRect");

// With spans 0 to 10 and 10 to 20 the test is 10.01 < 10, which fails, so tiles side by side can
// still share batches.
bool Cover(const Rect& a, const Rect& b) {
    return a.x + Touching < b.Right() && b.x + Touching < a.Right() && a.y + Touching < b.Top() &&
           b.y + Touching < a.Top();
}

Rect Union(const Rect& a, const Rect& b) {
    const float x = std::min(a.x, b.x), y = std::min(a.y, b.y);
    return {x, y, std::max(a.Right(), b.Right()) - x, std::max(a.Top(), b.Top()) - y};
}

// The half rounds to the nearest step and the clamp keeps bright tints from overflowing: 200 at
// 0.5 gives 100, at 2 it gives 255.
std::uint8_t Times(std::uint8_t channel, float factor) {
    return static_cast<std::uint8_t>(std::clamp(static_cast<float>(channel) * factor + 0.5f, 0.0f, 255.0f));
}

// Only a turn or slant within the plane fails; scaling and mirroring pass.
bool IsUpright(const Matrix4& matrix) {
    return std::abs(matrix[0][1]) < 1e-5f && std::abs(matrix[1][0]) < 1e-5f;
}

}

// Take A and C of one key and B of another lying on A. If C touches B, the search stops there and
// the numbers are 0, 1, 2. If it does not, C goes back to A's batch and they are 0, 1, 0.
std::vector<int> AssignBatches(std::span<const Batched> things) {
    struct Open {
        BatchKey key;
        Rect bounds;
        std::vector<std::size_t> members;
    };
    std::vector<Open> batches;
    std::vector<int> numbers;
    numbers.reserve(things.size());
    for (std::size_t i = 0; i < things.size(); ++i) {
        const Batched& thing = things[i];
        std::size_t joined = batches.size();
        // With 40 batches this is 8, so the search runs from 39 down to 8.
        const std::size_t farthest = batches.size() - std::min(batches.size(), BatchesLookedAt);
        for (std::size_t at = batches.size(); at-- > farthest;) {
            const Open& batch = batches[at];
            if (batch.key == thing.key) {
                joined = at;
                break;
            }
            const auto covers = [&](std::size_t member) { return Cover(things[member].bounds, thing.bounds); };
            // The joined bounds are a quick first test. They can span gaps between members, so
            // only a member that really covers the thing ends the search.
            if (Cover(batch.bounds, thing.bounds) && std::ranges::any_of(batch.members, covers))
                break;
        }
        if (joined == batches.size())
            batches.push_back({thing.key, thing.bounds, {}});
        batches[joined].members.push_back(i);
        batches[joined].bounds = Union(batches[joined].bounds, thing.bounds);
        numbers.push_back(static_cast<int>(joined));
    }
    return numbers;
}

void CanvasMesh::Build(std::span<const CanvasElement> elements, std::span<const CanvasClip> clips, const Frame& frame) {
    m_positions.clear();
    m_extras.clear();
    m_colours.clear();
    m_uvs.clear();
    std::vector<Piece> pieces;
    std::vector<Batched> things;
    for (const CanvasElement& element : elements) {
        const Graphic& graphic = *element.graphic;
        const float alpha = element.alpha * graphic.Tint().a;
        if (graphic.GetMesh().Indices().empty() || alpha <= 0 || !graphic.ShownMaterial())
            continue;
        const std::size_t first = m_positions.size();
        const Rect bounds = AddPlaces(element, frame);
        const Rect* const clip = element.clip < 0 ? nullptr : &clips[static_cast<std::size_t>(element.clip)].rect;
        if (clip && !Cover(*clip, bounds)) {
            // Takes the places back before colours and coordinates are added, so the lists stay in
            // step.
            m_positions.resize(first);
            continue;
        }
        AddLook(graphic.GetMesh(), element.toCanvas, graphic.Tint(), alpha, frame.channels);
        // A mask that cuts nothing off would only keep things apart.
        const bool isCut = clip && Union(*clip, bounds) != *clip;
        // Things and pieces grow together, and SendBatches pairs them by index. An uncut graphic
        // gets clip -1 and can share a batch with unmasked ones.
        things.push_back(
            {{graphic.ShownMaterial().Get(), graphic.ShownTexture().Get(), isCut ? element.clip : -1}, bounds});
        pieces.push_back({&graphic, static_cast<std::uint32_t>(first)});
    }
    SendCorners(frame.channels);
    SendBatches(pieces, things, clips);
}

// Gives the part of the canvas that the graphic covers.
Rect CanvasMesh::AddPlaces(const CanvasElement& element, const Frame& frame) {
    const std::vector<Vector3>& source = element.graphic->GetMesh().Positions();
    const Matrix4& matrix = element.toCanvas;
    const std::size_t first = m_positions.size();
    for (const Vector3& position : source)
        m_positions.push_back(TransformPoint(matrix, position));
    const auto begin = m_positions.begin() + static_cast<std::ptrdiff_t>(first);
    if (frame.pixelsPerUnit > 0 && element.graphic->WantsWholePixels() && IsUpright(matrix)) {
        // Rounds the first corner and moves all by the same shift, which keeps the shape. At 2
        // pixels a unit and corner 0, x = 10.2 is pixel 20.4, rounds to 20 and shifts by -0.2.
        const Vector2 pixel = (Vector2(*begin) - frame.corner) * frame.pixelsPerUnit;
        const Vector3 shift((glm::round(pixel) - pixel) / frame.pixelsPerUnit, 0);
        std::for_each(begin, m_positions.end(), [&](Vector3& position) { position += shift; });
    }
    Vector3 low = *begin, high = *begin;
    std::for_each(begin, m_positions.end(), [&](const Vector3& position) {
        low = glm::min(low, position);
        high = glm::max(high, position);
    });
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

void CanvasMesh::AddLook(const VertexList& source, const Matrix4& toCanvas, Colour tint, float alpha, int channels) {
    const std::size_t first = m_colours.size();
    m_colours.insert(m_colours.end(), source.Colours().begin(), source.Colours().end());
    // The alpha passed in already contains the tint's own, so it replaces that instead of
    // multiplying it again.
    tint.a = alpha;
    if (tint != Colour()) {
        for (std::size_t i = first; i < m_colours.size(); ++i) {
            Colour8& colour = m_colours[i];
            colour = {Times(colour.r, tint.r), Times(colour.g, tint.g), Times(colour.b, tint.b),
                      Times(colour.a, tint.a)};
        }
    }
    m_uvs.insert(m_uvs.end(), source.Uvs().begin(), source.Uvs().end());
    // Eight bits cannot hold a tint above 1, so the excess of its strongest channel travels in
    // uv.z: a red of 3 gives 2. The start index comes from the colours, which needs one coordinate
    // for each colour.
    if (const float light = std::max({tint.r, tint.g, tint.b}) - 1; light > 0)
        std::for_each(m_uvs.begin() + static_cast<std::ptrdiff_t>(first), m_uvs.end(),
                      [light](Vector4& uv) { uv.z = light; });
    if (channels == 0)
        return;
    // Graphics without extras are filled up with plain ones, or those of later graphics would slip
    // to the wrong corners.
    if (source.Extras().empty()) {
        m_extras.resize(m_uvs.size(), VertexList::PlainExtra());
        return;
    }
    for (VertexList::Extra extra : source.Extras()) {
        extra.normal = TransformDirection(toCanvas, extra.normal);
        extra.tangent = {TransformDirection(toCanvas, Vector3(extra.tangent)), extra.tangent.w};
        m_extras.push_back(extra);
    }
}

// A channel that is not asked for is sent as an empty list rather than skipped, because the mesh
// is kept between builds and could still hold old values.
void CanvasMesh::SendCorners(int channels) {
    m_mesh.SetPositions(m_positions);
    m_mesh.SetColours(m_colours);
    m_mesh.SetUvs(0, m_uvs);
    std::vector<Vector4> values;
    const auto send = [&](int channel, auto&& valueOf, auto&& set) {
        values.clear();
        if (channels & channel)
            std::ranges::transform(m_extras, std::back_inserter(values), valueOf);
        set();
    };
    for (int set = 1; set < Mesh::UvSets; ++set) {
        const auto index = static_cast<std::size_t>(set - 1);
        // Shifting the first bit finds the channel of each set: set 2 has index 1, and 1 << 1 is
        // Uv2.
        send(
            VertexChannels::Uv1 << index, [&](const auto& extra) { return extra.uv[index]; },
            [&] { m_mesh.SetUvs(set, std::span<const Vector4>(values)); });
    }
    send(
        VertexChannels::Tangent, [](const auto& extra) { return extra.tangent; }, [&] { m_mesh.SetTangents(values); });
    std::vector<Vector3> normals;
    if (channels & VertexChannels::Normal)
        std::ranges::transform(m_extras, std::back_inserter(normals), [](const auto& extra) { return extra.normal; });
    m_mesh.SetNormals(normals);
}

void CanvasMesh::SendBatches(std::span<const Piece> pieces, std::span<const Batched> things,
                             std::span<const CanvasClip> clips) {
    const std::vector<int> numbers = AssignBatches(things);
    // New batches take the next free number, so the highest one plus one is the count, without
    // gaps.
    const int count = numbers.empty() ? 0 : *std::ranges::max_element(numbers) + 1;
    m_batches.resize(static_cast<std::size_t>(count));
    m_mesh.SetSubMeshCount(count);
    std::vector<std::vector<std::uint32_t>> indices(m_batches.size());
    for (std::size_t i = 0; i < pieces.size(); ++i) {
        const auto number = static_cast<std::size_t>(numbers[i]);
        const Graphic& graphic = *pieces[i].graphic;
        // The first piece sets up the batch for all, since they share one key. Empty indices mark
        // it reliably because Build leaves out graphics that have none.
        if (indices[number].empty()) {
            Batch& batch = m_batches[number];
            batch.material = graphic.ShownMaterial();
            batch.values.Clear();
            batch.values.Set(MainTexture, graphic.ShownTexture());
            if (const int clip = things[i].key.clip; clip >= 0) {
                const Rect& rect = clips[static_cast<std::size_t>(clip)].rect;
                batch.values.Set(ClipRect, Vector4(rect.x, rect.y, rect.Right(), rect.Top()));
            }
        }
        // A graphic counts its corners from 0, so its start in the joined lists is added: index 2
        // of a piece that begins at 4 becomes 6.
        for (const std::uint32_t index : graphic.GetMesh().Indices())
            indices[number].push_back(index + pieces[i].firstVertex);
    }
    for (int i = 0; i < count; ++i)
        m_mesh.SetIndices(i, indices[static_cast<std::size_t>(i)]);
}

// The number of a batch is also that of its part in the mesh, so a batch whose material is gone is
// skipped without renumbering.
void CanvasMesh::Draw(DrawList& list, const Matrix4& place) const {
    for (std::size_t i = 0; i < m_batches.size(); ++i) {
        if (m_batches[i].material)
            list.Add(m_mesh, static_cast<int>(i), *m_batches[i].material, place, &m_batches[i].values);
    }
}

}
