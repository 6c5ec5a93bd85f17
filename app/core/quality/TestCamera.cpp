#include "app/core/quality/TestCamera.h"

#include "engine/assets/Resources.h"
#include "engine/runtime/Screen.h"
#include "ui/toolkit/controls/MouseManager.h"
#include "ui/toolkit/controls/UIUtils.h"

namespace Corvane::Kelvara2 {

ENGINE_REGISTER(Corvane::Kelvara2::TestCamera, "TestCamera")

namespace {
constexpr int Copies = 10;
}

void TestCamera::Describe(Engine::ClassBuilder<TestCamera>& c) {
    c.Field("btnInstantiateResource", &TestCamera::btnInstantiateResource_)
        .Field("btnInstantiateSceneObject", &TestCamera::btnInstantiateSceneObject_)
        .Field("testCamera", &TestCamera::testCamera_);
}

void TestCamera::OnCreate() {
    Control::OnCreate();
    Interface::UIUtils::ApplyStyles(GetNode());
}

void TestCamera::OnStart() {
    if (!testCamera_)
        testCamera_ = GetNode()->Get<Engine::Camera>();
    resLoaded_ = Engine::Resources::Load<Engine::Template>("Templates/Interface/Switcher");
    subscriptions_.push_back(
        btnInstantiateResource_->OnButtonClick.Add([this](Interface::Button&) { CopyTemplate(); }));
    subscriptions_.push_back(
        btnInstantiateSceneObject_->OnButtonClick.Add([this](Interface::Button&) { CopyNode(); }));
}

void TestCamera::OnFrame() {
    Interface::MouseManager::Update();
    testCamera_->SetOrthographicSize(float(Engine::Screen::Height() / 2));
    testCamera_->GetNode()->SetPosition({});
    Layout(nullptr);
}

void TestCamera::CopyTemplate() {
    for (int i = 0; i < Copies; ++i)
        Keep(Engine::Instantiate(resLoaded_, GetNode()));
}

void TestCamera::CopyNode() {
    Engine::Node* first = Engine::Instantiate(resLoaded_, GetNode());
    Keep(first);
    for (int i = 1; i < Copies; ++i)
        Keep(Engine::Instantiate(first, GetNode()));
}

void TestCamera::Keep(Engine::Node* copy) {
    if (copy)
        go_.push_back(copy);
}

}  // namespace Corvane::Kelvara2
