// Pictures of the sky's bodies, to judge the drawing by: see Request::Help.

#include <algorithm>
#include <cstdio>
#include <exception>

#include "tools/skypicture/Album.h"
#include "tools/skypicture/DeepSkyShot.h"
#include "tools/skypicture/Lines.h"
#include "tools/skypicture/Request.h"
#include "tools/skypicture/Shot.h"

namespace {

// Gives the exit code. The first word picks the mode, except that --help anywhere wins over the
// rest, and no words at all count as --help.
int Run(const std::vector<std::string>& words) {
    if (words.empty() || std::ranges::count(words, "--help")) {
        std::fputs(Request::Help(), stdout);
        return 0;
    }
    // Looks at the first place only: "--list x" is a usage error here, while "x --list" goes on to
    // Request::Parse.
    for (const char* alone : {"--list", "--lines"})
        if (words.size() > 1 && words[0] == alone)
            throw UsageError(std::string(alone) + " stands alone, got " + words[1]);
    if (words[0] == "--list") {
        ListBodies();
        return 0;
    }
    if (words[0] == "--lines")
        return MeasureLines();
    if (words[0] == "--album") {
        if (words.size() != 2)
            throw UsageError("--album takes one folder");
        return MakeAlbum(words[1]);
    }
    if (words[0] == "--deepsky") {
        if (words.size() != 2)
            throw UsageError("--deepsky takes one file");
        return MakeDeepSkySheet(words[1]);
    }
    const Request request = Request::Parse(words);
    // Only a request with benchFrames may do without a file.
    if (request.out.empty() && !request.benchFrames)
        throw UsageError("--out names the picture's file");
    return TakePicture(request);
}

}  // namespace

// Exceptions end here as a message on stderr and an exit code: 2 for a usage mistake, 1 for other
// standard exceptions, which lets a script tell them apart.
int main(int argc, char** argv) {
    try {
        return Run({argv + 1, argv + argc});
    } catch (const UsageError& error) {
        std::fprintf(stderr, "skypicture: %s\nskypicture --help lists the options.\n",
                     error.what());
        return 2;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "skypicture: %s\n", error.what());
        return 1;
    }
}
