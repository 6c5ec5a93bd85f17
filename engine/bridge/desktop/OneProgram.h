#pragma once

#include <functional>
#include <memory>

#include "engine/bridge/desktop/DesktopBus.h"
#include "engine/runtime/Launch.h"

namespace Engine::Desktop {

/// The one program that a person has on a desktop. It owns a name on the session's bus; whoever
/// starts it once more finds the name there and only says what for.
class OneProgram {
public:
    /// `opened` is called on the bus's thread while this object lives. Takes no name yet.
    OneProgram(DesktopBus& session, std::function<void(const Launch&)> opened);
    /// From now on a start is a new program.
    ~OneProgram();
    OneProgram(const OneProgram&) = delete;
    OneProgram& operator=(const OneProgram&) = delete;

    /// False when another program has it.
    bool TakeName();

    /// True when the program that runs already has taken it over.
    static bool HandOver(DesktopBus& session, const Launch& launch);

private:
    DesktopBus& session_;
    bool hasName_ = false;
    std::unique_ptr<sdbus::IObject> object_;
};

}  // namespace Engine::Desktop
