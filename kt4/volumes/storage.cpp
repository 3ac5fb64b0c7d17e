/*
 * Gives the same calls for a file in a folder and for one inside a container. Opening a volume
 * looks at the path and fills either the container or the folder of a GFASubVolume, and
 * where_it_lies picks the side by that for later calls. An opened file hides its side behind an
 * OpenFile. Each transfer turns its start into an offset from the beginning of the file, moves the
 * position when it succeeds and leaves its outcome in last_error.
 */
#include "kt4/volumes/storage.h"

#include "kt4/base/text.h"
#include "kt4/files/volumes.h"
#include "kt4/volumes/blocks.h"

namespace {

// Fits a container's file to OpenFile: what XJFile keeps in last_error becomes the Result of each
// transfer.
class ContainerFile : public OpenFile {
public:
    explicit ContainerFile(XJFile opened)
        : file(std::move(opened))
    {
    }
    Result read_at(std::span<std::byte> to, std::int64_t at) override
    {
        const std::int32_t got = XJReadFile(file, to, From::start, at);
        // Meeting the end is no failure here. If 30 of 100 bytes came, the answer is 30, and
        // GFARead makes end_of_file of the short count.
        const bool at_end = file.last_error == file_error::end_of_file;
        return file.last_error == 0 || at_end ? got : file.last_error;
    }
    Result write_at(std::span<const std::byte> data, std::int64_t at) override
    {
        XJWriteFile(file, data, From::start, at);
        return file.last_error;
    }
    std::int64_t length() override { return XJGetFileEof(file); }
    Result truncate(std::int64_t length) override { return XJSetFileEof(file, length); }
    Result sync() override { return XJFlushFile(file); }

private:
    XJFile file;
};

}

static std::string_view last_part(std::string_view path)
{
    constexpr std::size_t longest = 255;
    // Without a separator find_last_of gives npos, and npos + 1 wraps to 0, so the whole path
    // stays. "a/b:c" gives "c"; a path that ends in a separator gives an empty name.
    return path.substr(path.find_last_of("/:") + 1).substr(0, longest);
}

// A name as containers hold it; leaves nothing of one that can't be written so.
static std::string name_in_container(const FileSpec& spec)
{
    std::string refused;
    const std::string name = from_utf8(last_part(spec), &refused);
    return refused.empty() ? name : std::string();
}

static bool in_container(const GFASubVolume* volume)
{
    // A null volume means a plain path, so it counts as outside.
    return volume && GFASubVolumeIsXJ(*volume);
}

// ---- Volumes

Result GFACreateSubVolume(const FileSpec& spec, VolumeKind kind, Code creator, Code type)
{
    if (kind == VolumeKind::container)
        return XJCreate(spec, creator, type);
    // 2 stands for a folder, as in GFAOpenSubVolume. One that exists is refused here, before the
    // call that would also accept it.
    return FAFileExists(spec) == 2 ? Result {volume_error::name_exists}
                                   : FACreateOrFindDirectory(spec, true, nullptr);
}

// Who only reads may still find the files of one whose beginning is lost.
static bool begins_container(std::span<const std::byte> beginning, int flags)
{
    const auto marker = load_big<Code>(beginning.data());
    // The marker *XJM is enough with any flags. For readers blocks that can be recognised will do
    // too, unless the beginning is marked *CLU.
    return marker == id("*XJM")
        || (flags & cluster_flag::read_only && marker != id("*CLU") && volumes::has_blocks(beginning));
}

// 1 for a container, 0 for another file.
static Result tell_container(const FileSpec& spec, int flags)
{
    // Zeros to begin with, so that a file shorter than this is judged by zeros behind its end.
    std::array<std::byte, volumes::enough_of_beginning> beginning {};
    std::unique_ptr<OpenFile> file;
    if (const Result opened = open_disk_file(file, spec, FileAccess::read); !opened.ok())
        return opened;
    volumes::read_what_can_be(*file, beginning, 0);
    return begins_container(beginning, flags);
}

bool is_container(const FileSpec& spec)
{
    // An error differs from 1 too, so a path that can't be opened is no container.
    return tell_container(spec, cluster_flag::read_only) == 1;
}

// 1 for a container, 0 for another file.
static Result open_container(GFASubVolume& volume, const FileSpec& spec, int flags)
{
    if (const Result told = tell_container(spec, flags); told != 1)
        return told;
    const Result opened = XJOpen(volume.container, spec, flags);
    // Success becomes 1 whatever XJOpen answers, because 0 already says that the file is no
    // container.
    return opened.ok() ? Result {1} : opened;
}

Result GFAOpenSubVolume(GFASubVolume& volume, const FileSpec& spec, int flags)
{
    volume = {};
    const std::int32_t kind = FAFileExists(spec);
    if (kind == 2)
        return FAFindDirectory(spec, &volume.folder);
    if (kind != 1)
        return kind == 0 ? file_error::not_found : kind;
    const Result opened = open_container(volume, spec, flags);
    // 0 must not get out, since callers take it for an opened folder.
    return opened == 0 ? Result {not_a_container} : opened;
}

Result GFAOpenSubVolumeFromFile(GFASubVolume& volume, const FileSpec& spec, int flags)
{
    const Result opened = GFAOpenSubVolume(volume, spec, flags);
    // Only a file that is no container leads to its folder; other errors, such as a missing file,
    // go back as they are.
    return opened == not_a_container ? FAFindDirectory(FAResolveFileSpec(spec), &volume.folder) : opened;
}

Result GFACloseSubVolume(GFASubVolume& volume)
{
    const Result closed = GFASubVolumeIsXJ(volume) ? XJClose(volume.container) : Result {0};
    // Emptied even when closing failed; the result was taken before, while the container was still
    // there.
    volume = {};
    return closed;
}

Result GFAFlushSubVolume(GFASubVolume& volume)
{
    return GFASubVolumeIsXJ(volume) ? XJFlush(volume.container) : FAFlushVolume(volume.folder);
}

Result GFASubVolumeIsDirty(GFASubVolume& volume)
{
    return GFASubVolumeIsXJ(volume) ? XJIsDirty(volume.container) : Result {only_in_containers};
}

Result GFASyncSubVolume(GFASubVolume& volume, std::int32_t sync_id)
{
    return GFASubVolumeIsXJ(volume) ? XJSync(volume.container, sync_id) : Result {only_in_containers};
}

Result GFAUnsyncSubVolume(GFASubVolume& volume)
{
    return GFASubVolumeIsXJ(volume) ? XJRecoveryToLastSync(volume.container) : Result {only_in_containers};
}

Result GFAGetSubVolumeSyncID(GFASubVolume& volume, std::int32_t& id)
{
    id = 0;
    // A folder succeeds with the number 0, where the calls above answer only_in_containers.
    return GFASubVolumeIsXJ(volume) ? XJGetSyncID(volume.container, id) : Result {0};
}

Result GFAGetRealFS(const GFASubVolume* volume, FileSpec& real, const FileSpec& spec)
{
    if (in_container(volume))
        return bad_argument;
    // Only the last part of the path counts in a folder: with the folder "/data", "x/y/names"
    // means "/data/names".
    if (volume)
        return FASetFileSpec(real, volume->folder, last_part(spec));
    real = spec;
    return 0;
}

// Does one thing in a container, with the name there, and another outside, with the path.
template <class Inside, class Outside>
static Result where_it_lies(
    GFASubVolume* volume, const FileSpec& spec, const Inside& inside, const Outside& outside)
{
    if (in_container(volume)) {
        const std::string name = name_in_container(spec);
        // A name that the container can't hold ends here, before the container is touched.
        return name.empty() ? Result {file_error::bad_name} : inside(volume->container, name);
    }
    FileSpec real;
    const Result found = GFAGetRealFS(volume, real, spec);
    return found.ok() ? outside(real) : found;
}

Result GFACopyFileToSubVol(GFASubVolume* volume, const FileSpec& inside, const FileSpec& outside, int kind,
    Code type, int flags, const CopyProgress& progress)
{
    return where_it_lies(
        volume, inside,
        [&](XJContainer& container, const std::string& name) {
            return XJCopyFromExtFile(container, name, outside, kind, type, flags, progress);
        },
        [&](const FileSpec& real) { return FADataCopy(real, outside, flags, progress); });
}

Result GFACopyFileFromSubVol(GFASubVolume* volume, const FileSpec& outside, const FileSpec& inside,
    Code creator, Code type, int flags, const CopyProgress& progress)
{
    return where_it_lies(
        volume, inside,
        [&](XJContainer& container, const std::string& name) {
            return XJCopyToExtFile(container, outside, name, creator, type, flags, progress);
        },
        [&](const FileSpec& real) { return FADataCopy(outside, real, flags, progress); });
}

// ---- Files

Result GFACreate(GFASubVolume* volume, const FileSpec& spec, Code creator, Code type)
{
    return where_it_lies(
        volume, spec,
        [&](XJContainer& container, const std::string& name) {
            // The creator has no place in a container, so only the type goes along.
            return XJCreateFile(container, name, 1, type);
        },
        [&](const FileSpec& real) { return FACreate(real, creator, type); });
}

Result GFADelete(GFASubVolume* volume, const FileSpec& spec)
{
    return where_it_lies(volume, spec, XJDeleteFile, FADelete);
}

Result GFAOpen(GFAFile& file, GFASubVolume* volume, const FileSpec& spec, int mode)
{
    // Starts afresh at position 0. The side is noted here because GFASetPos has a stricter rule in
    // containers.
    file = {.in_container = in_container(volume)};
    return file.last_error = where_it_lies(
               volume, spec,
               [&](XJContainer& container, const std::string& name) {
                   // Handed over only once it is open, so file.file stays null after a failure and
                   // later calls can tell.
                   XJFile inside;
                   const Result opened = XJOpenFile(inside, container, name, mode);
                   if (opened.ok())
                       file.file = std::make_unique<ContainerFile>(std::move(inside));
                   return opened;
               },
               [&](const FileSpec& real) {
                   // Only the lowest two bits tell reading from writing; whatever isn't plain
                   // reading opens for writing.
                   const bool reads = (mode & 3) == file_mode::read;
                   return open_disk_file(file.file, real, reads ? FileAccess::read : FileAccess::write);
               });
}

Result GFAClose(GFAFile& file)
{
    file.last_error = file.file ? file.file->close() : Result {0};
    file.file.reset();
    return file.last_error;
}

Result GFAFlush(GFAFile& file)
{
    return file.last_error = file.file ? file.file->sync() : Result {bad_argument};
}

std::int64_t GFAGetEof(GFAFile& file)
{
    return file.file ? file.file->length() : bad_argument;
}

// Where a transfer begins; a write may begin behind the end.
static std::int64_t begin_of(GFAFile& file, From from, std::int64_t offset)
{
    // An offset of -10 from the end of 100 bytes gives 90. Callers check for a missing file and a
    // negative result themselves.
    return offset + (from == From::start ? 0 : from == From::here ? file.position : GFAGetEof(file));
}

Result GFASetPos(GFAFile& file, From from, std::int64_t offset)
{
    const std::int64_t to = begin_of(file, from, offset);
    // A position behind the end is refused in a container, but allowed in a file on disk.
    const bool behind_end = file.in_container && to > GFAGetEof(file);
    file.last_error = !file.file || to < 0 ? bad_argument : behind_end ? file_error::end_of_file : 0;
    if (file.last_error == 0)
        file.position = to;
    return file.last_error;
}

std::int32_t GFARead(GFAFile& file, std::span<std::byte> to, From from, std::int64_t offset)
{
    const std::int64_t begin = begin_of(file, from, offset);
    const Result got = file.file && begin >= 0 ? file.file->read_at(to, begin) : Result {bad_argument};
    // A short read is an error and still delivers: 20 bytes asked at 90 of 100 give 10, set
    // end_of_file and move the position to 100.
    file.last_error = !got.ok()                     ? got.code
        : static_cast<std::size_t>(got) < to.size() ? file_error::end_of_file
                                                    : 0;
    file.position = got.ok() ? begin + got : file.position;
    return std::max(0, got.code);
}

std::int32_t GFAWrite(GFAFile& file, std::span<const std::byte> data, From from, std::int64_t offset)
{
    const std::int64_t begin = begin_of(file, from, offset);
    file.last_error = file.file && begin >= 0 ? file.file->write_at(data, begin) : Result {bad_argument};
    // A failed write answers 0 and leaves the position where it was.
    if (file.last_error != 0)
        return 0;
    file.position = begin + std::ssize(data);
    return static_cast<std::int32_t>(data.size());
}

Result GFAAtomicRead(GFAFile& file, std::span<std::byte> to, From from, std::int64_t offset)
{
    GFARead(file, to, from, offset);
    // The count can be dropped, since a short read has set last_error already.
    return file.last_error;
}

Result GFAAtomicWrite(GFAFile& file, std::span<const std::byte> data, From from, std::int64_t offset)
{
    GFAWrite(file, data, from, offset);
    return file.last_error;
}
