/*
 * Loads a text in a routine that waits for the web request without holding up the frame, and
 * writes progress, result or error into the DemoText beside it.
 */
#include "engine/demo/DemoDownload.h"

#include "engine/demo/DemoText.h"
#include "engine/runtime/Settings.h"
#include "engine/scene/Node.h"
#include "engine/web/WebRequest.h"

namespace Engine {

ENGINE_REGISTER(DemoDownload, "DemoDownload")

void DemoDownload::Describe(ClassBuilder<DemoDownload>&) {}

void DemoDownload::OnStart() {
    const std::string address = Settings::Text("DemoAddress");
    if (address.empty())
        GetNode()->Get<DemoText>()->Text = "No file: start with --set DemoAddress=http://…";
    else
        StartRoutine(Load(address));
}

// The address is taken by value because the routine outlives OnStart, whose string is gone while
// the request still runs.
Routine DemoDownload::Load(std::string address) {
    auto* text = GetNode()->Get<DemoText>();
    text->Text = "Loading " + address;
    WebRequest request(WebMethod::Get, address);
    request.SetTimeout(10);
    const bool loaded = co_await request.Send();
    text->Text = loaded ? request.Text() : "No file: " + request.Error();
}

}  // namespace Engine
