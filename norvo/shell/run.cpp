/*
 * Carries the process from its arguments to its exit code. Unless it is a client, a start first
 * offers its archive to a program that is already running and ends if that one takes it; otherwise
 * it listens for later starts itself. Then come the start options, the desktop and Prog_Manager,
 * which is called to initialise and to open before the main loop takes over. A fatal error leaves
 * that loop as an exception and still passes through the same closing steps. The exit code is 0, 1
 * when the start or the run failed, or 2 for a wrong argument.
 */
#include "norvo/shell/run.h"

#include "kt4/base/error.h"
#include "kt4/platform/desktop.h"
#include "kt4/windows/program_record.h"
#include "kt4/windows/window.h"
#include "norvo/session/paths.h"
#include "norvo/shell/program.h"
#include "norvo/shell/second_start.h"
#include "norvo/shell/settings.h"

#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <malloc.h>
#include <optional>
#include <string_view>
#include <sys/mman.h>

namespace norvo {

static constexpr int wrong_argument = 2;

static constexpr const char* usage
    = "norvo [ARCHIVIO]     apre Norvo, o subito un archivio: il suo nome o il suo file\n"
      "norvo --single       lo stesso, mai in rete\n"
      "norvo --client       lavora sull'archivio di un server, che cerca nella rete\n"
      "norvo --client NOME  lo stesso su quel server: il suo nome o indirizzo, se serve con :PORTA\n"
      "norvo --help         mostra queste righe\n";

// An empty answer means that the reason is already on stderr. Of --single and --client the last
// one counts.
static std::optional<StartOptions> read_arguments(int argc, char** argv)
{
    StartOptions options;
    for (int i = 1; i < argc; ++i) {
        const std::string_view argument = argv[i];
        if (argument == "--single") {
            options.mode = ProcessMode::single;
        } else if (argument == "--client") {
            options.mode = ProcessMode::client;
        } else if (argument.starts_with('-')) {
            std::fprintf(stderr, "norvo: opzione sconosciuta %s (norvo --help le elenca)\n", argv[i]);
            return {};
        } else if (!options.archive.empty()) {
            std::fprintf(stderr, "norvo: un solo archivio alla volta, non anche %s\n", argv[i]);
            return {};
        } else {
            options.archive = argument;
        }
    }
    // The free argument was read as an archive, but for a client it names the server. Swapping at
    // the end makes the order of the arguments irrelevant, and the archive becomes empty.
    if (options.mode == ProcessMode::client)
        std::swap(options.server, options.archive);
    return options;
}

// The start fills some megabytes with windows, texts and pictures. In a few large pages they are there at
// once; thousands of small ones, each made when it is first touched, take a sixth of the start.
static void lay_memory_on_large_pages()
{
    constexpr std::size_t large_page = 2 << 20;
    constexpr std::size_t room = 6 * large_page;
    ::mallopt(M_MMAP_THRESHOLD, 2 * room);  // large pictures lie there too,
    ::mallopt(M_TRIM_THRESHOLD, 2 * room);  // and it isn't given back
    // 12 MB are below the threshold of 24 MB set above, so the block comes from the heap. The
    // begin is rounded up: from 2 MB and 16 bytes it goes to 4 MB, and the 10 MB after it still
    // lie inside the block.
    void* const first = std::malloc(room);
    const auto begin = (reinterpret_cast<std::uintptr_t>(first) + large_page - 1) / large_page * large_page;
    ::madvise(reinterpret_cast<void*>(begin), room - large_page, MADV_HUGEPAGE);
    // The heap keeps these pages, and the allocations of the start are then served from them.
    std::free(first);
}

static void fill_program_record()
{
    std::error_code unknown;
    AppPars.progName = "norvo";
    // If the link can't be read, the path is empty and the start goes on.
    AppPars.appSpec = std::filesystem::read_symlink("/proc/self/exe", unknown);
    AppPars.progSpec = program_folder() + '/';
}

static int run_program()
{
    fill_program_record();
    install_program(Prog_Manager);
    // When this answers 0, neither open nor the main loop follows.
    if (!Prog_Manager(ProgramMessage::initialise, 0))
        return 1;
    Prog_Manager(ProgramMessage::open, 0);
    WProcMainLoop();
    return 0;
}

int run(int argc, char** argv)
{
    // Looked for only as the first argument; further back, read_arguments treats it as an unknown
    // option.
    if (argc > 1 && std::string_view(argv[1]) == "--help") {
        std::fputs(usage, stdout);
        return 0;
    }
    std::optional<StartOptions> options = read_arguments(argc, argv);
    if (!options)
        return wrong_argument;
    lay_memory_on_large_pages();
    if (options->mode != ProcessMode::client) {
        // Done with an empty archive too: a second start without arguments also ends here if
        // another program is running.
        if (hand_over_archive(options->archive))
            return 0;
        listen_for_starts();  // before anything is asked: the user may have clicked twice
    }
    // Before run_program, so that Prog_Manager finds them. The local options are moved from and
    // not used again.
    set_start_options(std::move(*options));
    std::string why;
    if (platform::start(argc, argv, "Norvo", get_ctring_from_prefs(kept_text::desk_place), why) < 0) {
        std::fprintf(stderr, "norvo: %s\n", why.c_str());
        return 1;
    }
    int answer = 0;
    try {
        answer = run_program();
    } catch (const FatalExit&) {
        end_after_fatal_error();
        answer = 1;
    }
    // The place has to be asked for while the platform is still running, so this comes before its
    // end.
    put_ctring_from_prefs(kept_text::desk_place, platform::desk_place());
    platform::end();
    return answer;
}

}
