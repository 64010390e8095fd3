#include "engine/draw/camera.h"
#include "engine/draw/frustum.h"
#include "engine/platform/screen.h"

COMPONENT(Camera)
void Camera::Describe(Fields& f) {
    FIELDS(orthographic, fieldOfView, fieldOfViewIsHorizontal, orthographicSize, nearPlane, farPlane, backgroundColor, clear, depth, cullingMask, postEffects);
    SHOW(mirrored);
}

Camera* Camera::Main() {
    Camera* main = nullptr;
    for (Component* c : ComponentTypeOf<Camera>().live) {
        if (!c || !c->Alive()) continue;
        auto* camera = static_cast<Camera*>(c);
        if (c->gameObject->tag == "MainCamera") return camera;
        if (!main || camera->depth < main->depth) main = camera;
    }
    return main;
}

float Camera::Aspect() const { return Screen::Aspect(); }
float Camera::ViewHeight(float distance) const {
    if (orthographic) return 2 * orthographicSize;
    float across = 2 * distance * std::tan(fieldOfView * DegToRad / 2);
    return fieldOfViewIsHorizontal ? across / Aspect() : across;
}

static Affine Eye(const Camera& camera) {
    const Affine& world = camera.gameObject->World();
    return Affine::Of(world.at, camera.gameObject->Rotation(), {1, 1, 1});
}

Vec3 Camera::ViewportToWorld(Vec3 v) const {
    float height = ViewHeight(v.z);
    return Eye(*this).Point({(v.x - 0.5f) * height * Aspect(), (v.y - 0.5f) * height, v.z});
}

Vec3 Camera::WorldToViewport(Vec3 world) const {
    Vec3 p = Eye(*this).Inverse().Point(world);
    float height = ViewHeight(p.z);
    if (height == 0) return {0.5f, 0.5f, p.z};            // at the camera's own distance 0
    return {p.x / (height * Aspect()) + 0.5f, p.y / height + 0.5f, p.z};
}

Vec3 Camera::ScreenToWorld(Vec3 s) const { return ViewportToWorld({s.x / float(Screen::width), s.y / float(Screen::height), s.z}); }
Vec3 Camera::WorldToScreen(Vec3 world) const {
    Vec3 v = WorldToViewport(world);
    return {v.x * float(Screen::width), v.y * float(Screen::height), v.z};
}

Vec3 Camera::SeenAt(Vec3 world) const {
    Vec3 screen = WorldToScreen(world);
    if (mirrored) screen.x = Screen::Size().x - screen.x;
    return screen;
}

Matrix Camera::View() const {
    Affine eye = Eye(*this).Inverse();
    float high = 2 / ViewHeight(1), wide = high / Aspect(), range = farPlane - nearPlane;
    // Rows of the projection: x and y scaled, depth from -1 to 1, and in perspective a division by the distance.
    float deep = orthographic ? 2 / range : (farPlane + nearPlane) / range;
    float shift = orthographic ? -(farPlane + nearPlane) / range : -2 * farPlane * nearPlane / range;
    Matrix view;
    for (int column = 0; column < 4; column++) {
        float x = column < 3 ? eye.m[column * 3] : float(eye.at[0]);
        float y = column < 3 ? eye.m[column * 3 + 1] : float(eye.at[1]);
        float z = column < 3 ? eye.m[column * 3 + 2] : float(eye.at[2]);
        float one = column == 3;
        float* m = view.m + column * 4;
        m[0] = x * wide;
        m[1] = y * high;
        m[2] = z * deep + one * shift;
        m[3] = orthographic ? one : z;
    }
    return view;
}

Matrix Camera::PictureView() const {
    Matrix view = View();
    if (mirrored) for (int i = 0; i < 16; i += 4) view.m[i] = -view.m[i];
    return view;
}

bool Camera::Sees(const Bounds& world) const { return Frustum(View()).Touches(world); }
