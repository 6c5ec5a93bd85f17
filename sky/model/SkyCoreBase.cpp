/*
 * Gives static access to the observer, the viewer and the selection through functions that others
 * install on one shared object. The accessors go through Ask, which throws with the hook's name
 * when nobody installed it; Viewer is the exception and fails only when its result is used. IsBusy
 * builds on these answers, and UpdateMatrix joins object, camera and projection in double
 * precision before it rounds to floats.
 */
#include "sky/model/SkyCoreBase.h"

#include <array>
#include <cmath>

#include "engine/core/Errors.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Screen.h"
#include "sky/model/IViewer.h"
#include "sky/model/InfoState.h"
#include "sky/model/SkyObject.h"

namespace Corvane::Sky {

namespace {

template <class R>
R Ask(const Engine::MultiFunction<R()>& hook, const char* name) {
    if (!hook.HasHandlers())
        throw Engine::NullReferenceError(std::string("SkyCoreBase: nobody installed ") + name);
    return hook.Raise();
}

using Matrix = std::array<double, 16>;  // row by row

// Vectors are columns, so in a * b it is b that acts first.
Matrix operator*(const Matrix& a, const Matrix& b) {
    Matrix m{};
    for (int row = 0; row < 4; ++row)
        for (int column = 0; column < 4; ++column)
            for (int k = 0; k < 4; ++k)
                m[row * 4 + column] += a[row * 4 + k] * b[k * 4 + column];
    return m;
}

/// Turns the scene into the camera's frame, which looks along its -z here.
Matrix WorldToCamera(const MathLib::Vector3D& observer, const MathLib::QuaternionD& q) {
    const Matrix translation{1, 0, 0, -observer.x, 0, 1, 0, -observer.y,
                             0, 0, 1, -observer.z, 0, 0, 0, 1};
    // These bind by position, not by name: the matrix below is right only while QuaternionD lists
    // x, y, z, w in this order.
    const auto [x, y, z, w] = q;
    // The quaternion's matrix transposed, which inverts it for a unit quaternion, with the third
    // row negated. What lies ahead on the camera's +z thus gets a negative z, as Perspective
    // expects.
    const Matrix rotation{1 - 2 * (y * y + z * z),
                          2 * (x * y + z * w),
                          2 * (x * z - y * w),
                          0,
                          2 * (x * y - z * w),
                          1 - 2 * (x * x + z * z),
                          2 * (y * z + x * w),
                          0,
                          -2 * (x * z + y * w),
                          -2 * (y * z - x * w),
                          -(1 - 2 * (x * x + y * y)),
                          0,
                          0,
                          0,
                          0,
                          1};
    return rotation * translation;
}

Matrix Perspective(double tan, double near, double farmnear) {
    const double aspect = static_cast<double>(Engine::Screen::Height()) / Engine::Screen::Width();
    // With near 1 and farmnear 9, depth is -10/9. A point 10 ahead has z = -10 and gets -10/9 *
    // (-10 + 1) = 10 over w = 10, so 1; a point 1 ahead gets 0.
    const double depth = -(near / farmnear + 1);
    return {aspect / tan, 0, 0, 0, 0, 1 / tan, 0, 0, 0, 0, depth, depth * near, 0, 0, -1, 0};
}

}  // namespace

IViewer& ViewerPointer::operator*() const {
    if (!viewer_)
        throw Engine::NullReferenceError("SkyCoreBase: nobody installed GetViewer");
    return *viewer_;
}

SkyCoreBase& SkyCoreBase::Instance() {
    return Engine::Application::Shared<SkyCoreBase>();
}

MathLib::Vector3D SkyCoreBase::NavigatorPosition() {
    return Ask(Instance().GetNavigatorPosition, "GetNavigatorPosition");
}

MathLib::Vector3D SkyCoreBase::NavigatorCenter() {
    return Ask(Instance().GetNavigatorCenter, "GetNavigatorCenter");
}

MathLib::QuaternionD SkyCoreBase::NavigatorLookRotation() {
    return Ask(Instance().GetNavigatorLookRotation, "GetNavigatorLookRotation");
}

ViewerPointer SkyCoreBase::Viewer() {
    // Doesn't use Ask, so that callers can test the result for null; ViewerPointer throws once a
    // null one is dereferenced.
    return ViewerPointer(Instance().GetViewer.Raise());
}

SkyObject* SkyCoreBase::SelectedObject() {
    return Ask(Instance().GetSelectedObject, "GetSelectedObject");
}

bool SkyCoreBase::ProjectionHighQuality() {
    return Ask(Instance().GetProjectionHighQuality, "GetProjectionHighQuality");
}

void SkyCoreBase::SurfaceEnabled(BaseSurface* surface) {
    Instance().OnSurfaceEnabled.Raise(surface);
}

void SkyCoreBase::SurfaceDisabled(BaseSurface* surface) {
    Instance().OnSurfaceDisabled.Raise(surface);
}

bool SkyCoreBase::IsBusy(SkyObject* object) {
    const InfoState& info = InfoState::Current();
    // The conversion to a plain pointer avoids the throwing dereference, so the test also works
    // without a viewer. SelectedObject still throws when its hook is missing.
    IViewer* viewer = Viewer();
    return object == SelectedObject() || (viewer && object == viewer->TrackedObject()) ||
           object == info.skyObject || object == info.prevSkyObject;
}

void SkyCoreBase::UpdateMatrix(Engine::Matrix4x4& mvp1, const MathLib::Vector3D& observer,
                               const Engine::Matrix4x4& objectMatrix, double near,
                               double farmnear) {
    const ViewerPointer viewer = Viewer();
    Matrix object;
    for (int i = 0; i < 16; ++i)
        object[i] = objectMatrix.At(i / 4, i % 4);
    // Read from the right: object to scene, scene to camera, camera to screen. The large
    // translations of object and observer cancel here in double; in single precision a near object
    // would lose its exact place.
    const Matrix mvp = Perspective(viewer->Tan(), near, farmnear) *
                       WorldToCamera(observer, viewer->Rotation()) * object;
    // A common factor doesn't move the points, and keeps large figures out of single precision.
    double largest = 1;
    // Since largest starts at 1, the division only ever shrinks: a matrix of small elements stays
    // as it is, and the divisor can't be 0.
    for (const double element : mvp)
        largest = std::max(largest, std::abs(element));
    for (int i = 0; i < 16; ++i)
        mvp1.At(i / 4, i % 4) = static_cast<float>(mvp[i] / largest);
}

}  // namespace Corvane::Sky
