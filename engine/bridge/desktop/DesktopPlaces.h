#pragma once

#include <atomic>
#include <memory>
#include <mutex>

#include "engine/bridge/Places.h"
#include "engine/bridge/desktop/DesktopBus.h"

namespace Engine::Desktop {

/// Asks GeoClue, which asks the person. It lives on the system's bus, connected when somebody wants
/// to know the place for the first time; a session may have one of its own.
class DesktopPlaces : public Android::Places, public std::enable_shared_from_this<DesktopPlaces> {
public:
    explicit DesktopPlaces(std::shared_ptr<DesktopBus> session) : session_(std::move(session)) {}

    void CheckAvailable(Checked checked) override;
    void Start() override;
    void Stop() override;

private:
    class Search;

    /// Waits for services that have to start.
    std::shared_ptr<DesktopBus> FindService();

    const std::shared_ptr<DesktopBus> session_;
    std::once_flag hasSystem_;
    std::shared_ptr<DesktopBus> system_;
    /// That of the two with GeoClue, once it is found.
    std::atomic<std::shared_ptr<DesktopBus>> bus_;
    std::shared_ptr<Search> search_;
};

}  // namespace Engine::Desktop
