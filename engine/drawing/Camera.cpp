/*
 * Turns points between world, viewport and screen, and builds the matrix for drawing. ViewSize,
 * the extent seen at a distance, and Place, the camera's own frame, underlie both, so the
 * conversions agree with the picture. Enabled cameras stand in one static list, sorted by depth.
 */
#include "engine/drawing/Camera.h"

#include "engine/core/Words.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Node.h"

namespace Engine
{

REGISTER(Camera)

static std::vector<Camera*> cameras;
static constexpr float nearest = 0.1f, farthest = 10000;

// Words apply from left to right: "all,-x" is everything but x, while "-x,all" is everything.
// Empty text gives no layers and succeeds; an empty word between commas fails.
bool FromText(LayerMask& value, std::string_view text)
{
    value.bits = 0;
    while (!text.empty())
    {
        std::string_view word = text.substr(0, text.find(','));
        text.remove_prefix(std::min(word.size() + 1, text.size()));
        word = Trim(word);
        if (word.empty()) return false;
        const bool isWithout = word.starts_with('-');
        const unsigned bits = word == "all" ? ~0u : 1u << Layers::Number(word.substr(isWithout));
        value.bits = isWithout ? value.bits & ~bits : value.bits | bits;
    }
    return true;
}

const std::vector<Camera*>& Camera::All() { return cameras; }

Camera* Camera::Main()
{
    const auto main = std::ranges::find(cameras, true, &Camera::isMain);
    return main != cameras.end() ? *main : cameras.empty() ? nullptr : cameras.front();
}

// Among equal depths the camera enabled last comes last. The search needs a sorted list, which is
// why SetDepth takes the camera out before it enters it again.
void Camera::OnEnabled() { cameras.insert(std::ranges::upper_bound(cameras, depth, {}, &Camera::depth), this); }
void Camera::OnDisabled() { std::erase(cameras, this); }

void Camera::SetDepth(float value)
{
    depth = value;
    if (!IsActive()) return;
    OnDisabled();
    OnEnabled();
}

// With a field of view of 60 degrees, distance 10 gives a height of 11.55. A flat camera ignores
// the distance and shows at least its whole view: 16 by 9 on a 4:3 screen becomes 16 by 12.
Vector2 Camera::ViewSize(float distance) const
{
    const Vector2 screen = Screen::Size();
    const float aspect = screen.x * viewport.width / std::max(screen.y * viewport.height, 1.f);
    const float height =
        fieldOfView > 0 ? 2 * distance * std::tan(fieldOfView * Pi / 360) : std::max(view.y, view.x / std::max(aspect, 1e-3f));
    return {height * aspect, height};
}

Matrix Camera::Place() const { return Matrix::Of(GetNode().Position(), GetNode().Rotation(), {1, 1, 1}); }

Vector3 Camera::WorldToViewport(Vector3 world) const
{
    const Vector3 seen = Place().Inverse().Point(world);
    const Vector2 size = ViewSize(seen.z);
    return {seen.x / size.x + 0.5f, seen.y / size.y + 0.5f, seen.z};
}

Vector3 Camera::ViewportToWorld(Vector3 point) const
{
    const Vector2 size = ViewSize(point.z);
    return Place().Point({(point.x - 0.5f) * size.x, (point.y - 0.5f) * size.y, point.z});
}

Vector3 Camera::ViewportToScreen(Vector3 point) const
{
    const Vector2 size = Screen::Size();
    return {(viewport.x + point.x * viewport.width) * size.x, (viewport.y + point.y * viewport.height) * size.y, point.z};
}

Vector3 Camera::ScreenToViewport(Vector3 screen) const
{
    const Vector2 size = Screen::Size();
    return {(screen.x / size.x - viewport.x) / viewport.width, (screen.y / size.y - viewport.y) / viewport.height, screen.z};
}

// Follows the line through the points at depths 1 and 2: from z -9 to -8, the plane at 0 lies 9
// such steps on. A line that runs along the plane gives its first point.
Vector3 Camera::ScreenToPlane(Vector2 screen, float z) const
{
    const Vector3 from = ScreenToWorld({screen.x, screen.y, 1}), to = ScreenToWorld({screen.x, screen.y, 2});
    const float depthGained = to.z - from.z;
    return std::abs(depthGained) < 1e-6f ? from : from + (to - from) * ((z - from.z) / depthGained);
}

std::array<float, 16> Camera::Projection() const
{
    const Matrix seen = Place().Inverse();
    const Vector2 size = ViewSize(1);
    const bool isFlat = fieldOfView <= 0;
    // With perspective, depth divided by the fourth component runs from -1 at nearest to 1 at
    // farthest. A flat camera maps 0 to 0 and farthest to 1.
    const float deep = isFlat ? 1 / farthest : (farthest + nearest) / (farthest - nearest),
                shift = isFlat ? 0 : -2 * farthest * nearest / (farthest - nearest);
    std::array<float, 16> result{};
    const Vector3 columns[] = {seen.x, seen.y, seen.z, seen.origin};
    for (size_t i = 0; i < 4; ++i)
    {
        const Vector3& column = columns[i];
        const float one = i == 3 ? 1 : 0;
        result[i * 4] = column.x * 2 / size.x;
        result[i * 4 + 1] = column.y * 2 / size.y;
        result[i * 4 + 2] = column.z * deep + one * shift;
        result[i * 4 + 3] = isFlat ? one : column.z;
    }
    return result;
}

}
