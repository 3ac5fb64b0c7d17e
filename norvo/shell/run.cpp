#include "norvo/shell/run.h"

#include <cstdio>
#include <string_view>

namespace norvo {

static constexpr const char* usage = "norvo [archivio]   apre il programma, o subito un archivio\n"
                                     "norvo --help       mostra queste righe\n";

int run(int argc, char** argv)
{
    if (argc > 1 && std::string_view(argv[1]) == "--help") {
        std::fputs(usage, stdout);
        return 0;
    }
    if (argc > 1 && argv[1][0] == '-') {
        std::fprintf(stderr, "norvo: opzione sconosciuta %s (norvo --help le elenca)\n", argv[1]);
        return 2;
    }
    return 0;
}

}
