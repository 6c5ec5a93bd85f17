#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

/// `resources_demo` calls the resources library inside a running layer and prints what happens. A
/// command is a static object in a file of this folder:
///
///     const Demo::Command Load("load", "load mesh NAME [--lod N]", [](Demo::Arguments& a) { … });
namespace Demo {

/// The command line was wrong: the usage is printed, and the program ends with 2.
struct UsageError : std::runtime_error {
    UsageError() : std::runtime_error("") {}
};
/// The operation failed: the program ends with 1.
struct Failure : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// What stands behind the command.
class Arguments {
public:
    explicit Arguments(std::vector<std::string> words) : words_(std::move(words)) {}

    /// The next word that is no option.
    std::string Next();
    /// "--etag"
    bool Flag(const std::string& name);
    /// "--lod 5"
    std::optional<std::string> Value(const std::string& name);
    /// Throws when something is left that nobody asked for. Call it before the work.
    void End() const;

private:
    std::vector<std::string> words_;
};

/// The whole number behind an option, if it is there.
std::optional<int> NumberOf(Arguments& arguments, const std::string& option);

struct Command {
    using Function = std::function<void(Arguments&)>;
    Command(std::string name, std::string usage, Function run);

    std::string usage;
    Function run;
};

/// Adds files to the folder that `--make-fixtures` fills.
struct Fixtures {
    explicit Fixtures(std::function<void(const std::filesystem::path& folder)> make);
};

/// Runs frames until the condition holds, and gives their number.
int StepUntil(const std::function<bool()>& condition);

std::string Sha256(const std::filesystem::path& file);

}  // namespace Demo
