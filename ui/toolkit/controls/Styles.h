#pragma once

#include <map>
#include <optional>
#include <string>

#include "engine/core/Event.h"
#include "engine/core/JsonForward.h"
#include "engine/math/Color.h"

/// The colours and font sizes of the whole interface, by key, from the packaged file "styles.json".
/// Controls name a key in their template (`colorTag`, `characterSizeTag`); `UIUtils` hands the
/// values out. What is missing is yellow or 100 points high, so that nobody overlooks it. Main
/// thread only.
class Styles {
public:
    struct Mode {
        std::map<std::string, Engine::Color> colors;
        std::map<std::string, int> fontSize;
    };

    /// The program's table, in the mode "normal".
    static Styles& Instance();

    /// Raised when another mode became current.
    Engine::Event<> OnModeChanged;

    /// A path below the packaged data. Every fault of the file is an error line.
    void Load(const std::string& fileName);

    const std::string& CurrentModeTag() const { return currentModeTag_; }
    void SetCurrentModeTag(const std::string& tag);

    /// The key's colour in the current mode; yellow and an error line when there is none.
    Engine::Color ColorByKey(const std::string& key) const;
    /// Whether there is one; yellow without a line otherwise.
    bool ColorByKey(const std::string& key, Engine::Color& c) const;
    /// The default key's colour when the key has none.
    Engine::Color ColorByKey(const std::string& key, const std::string& defaultKey) const;
    /// 100 and an error line when there is none.
    int FontSizeByKey(const std::string& key) const;

private:
    void ReadColorTags(const Json& tags);
    void ReadModes(const Json& modes);
    void ReadKey(Mode& mode, const std::string& key, const Json& value) const;
    std::optional<Engine::Color> ReadColorList(const Json& list) const;
    const Mode* CurrentMode() const;

    std::map<std::string, Engine::Color> colorTags_;
    std::map<std::string, int> alphaTags_;  // Percent
    std::map<std::string, int> fontSizeTags_;
    std::map<std::string, Mode> modes_;
    std::string currentModeTag_;
    bool isLoaded_ = false;
};
