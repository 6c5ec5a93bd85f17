#pragma once

#include <memory>
#include <mutex>

#include "engine/bridge/Places.h"
#include "engine/bridge/desktop/DesktopBus.h"

namespace Engine::Desktop {

/// Asks GeoClue, which asks the person. It lives on the system's bus, connected when somebody wants
/// to know the place for the first time; a session may have one of its own.
class DesktopPlaces : public Android::Places, public std::enable_shared_from_this<DesktopPlaces> {
public:
    void CheckAvailable(Checked checked) override;
    void Start() override;
    void Stop() override;

private:
    class Search;

    /// Waits for services that have to start.
    std::shared_ptr<DesktopBus> FindService();

    std::mutex mutex_;                 // guards the next one
    std::shared_ptr<DesktopBus> bus_;  // the one with GeoClue, once it has been found
    std::shared_ptr<Search> search_;   // ends before its bus
};

}  // namespace Engine::Desktop
