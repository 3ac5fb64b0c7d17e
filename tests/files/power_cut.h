// File systems that fail, for every test that saves.
//
// PowerCut notes each call that a save makes, then rebuilds in a folder of its own what a power cut at any
// moment could leave there. FailingCall lets one call fail and all others pass.
#pragma once

#include "kt4/files/replace.h"
#include "tests/files/scratch.h"

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <chrono>
#include <csignal>
#include <fcntl.h>
#include <fstream>
#include <functional>
#include <map>
#include <mutex>
#include <set>
#include <thread>
#include <vector>

// Passes every call on to the file system that was there before.
class PassingFileSystem : public FileSystem {
public:
    // `real` has its value before this body runs; otherwise it would refer to this object and each
    // call would go round in circles.
    PassingFileSystem() { install_file_system(this); }
    ~PassingFileSystem() override { install_file_system(nullptr); }
    PassingFileSystem(const PassingFileSystem&) = delete;
    PassingFileSystem& operator=(const PassingFileSystem&) = delete;

    int open(const std::string& path, int flags, int mode) override { return real.open(path, flags, mode); }
    long write_at(int file, std::span<const std::byte> data, long long at) override
    {
        return real.write_at(file, data, at);
    }
    int truncate(int file, long long length) override { return real.truncate(file, length); }
    int sync(int file) override { return real.sync(file); }
    int close(int file) override { return real.close(file); }
    int rename(const std::string& from, const std::string& to) override { return real.rename(from, to); }
    int remove(const std::string& path) override { return real.remove(path); }
    int sync_folder(const std::string& path) override { return real.sync_folder(path); }

protected:
    FileSystem& real = file_system();
};

// For tests that save hundreds of times and never lose their power.
class UnsyncedFileSystem : public PassingFileSystem {
public:
    // Reports success without waiting for the disk, which is what makes hundreds of saves quick.
    int sync(int) override { return 0; }
    int sync_folder(const std::string&) override { return 0; }
};

// The program is killed at a write.
class DeadlyWrite : public UnsyncedFileSystem {
public:
    explicit DeadlyWrite(unsigned which)
        : left(which)
    {
    }
    long write_at(int file, std::span<const std::byte> data, long long at) override
    {
        // Counts from 0: with 2, two writes pass and the third kills the process before any of its
        // bytes are written. SIGKILL can't be caught, so no destructor tidies up.
        if (left-- == 0)
            raise(SIGKILL);
        return real.write_at(file, data, at);
    }

private:
    unsigned left;
};

class PowerCut : public PassingFileSystem {
public:
    // What the folder holds now counts as safe on the disk.
    explicit PowerCut(const std::filesystem::path& watched)
        : folder(watched)
    {
        // Files are known by their bare names, and subfolders are left out.
        for (const auto& entry : std::filesystem::directory_iterator(folder))
            if (entry.is_regular_file())
                start.names[entry.path().filename()] = new_file(contents_of(entry.path()));
        current = start.names;
    }

    // The next sync fails, and the system forgets what it was to bring to the disk. Whoever else has that
    // file open hears of it once too.
    void refuse_next_sync()
    {
        const std::lock_guard guard(lock);
        refuses_sync = true;
    }

    // What others write meanwhile isn't in it.
    std::atomic<std::chrono::milliseconds> sync_takes {};

    // From here on, a finished piece of work must have survived.
    void mark()
    {
        const std::lock_guard guard(lock);
        // A mark stands among the calls, so that the replay knows what came before it.
        calls.push_back({.kind = Call::mark});
    }

    // Visits every different state of the disk. `marks` counts the marks that were passed before the cut.
    // What is saved from then on isn't watched. Disks that write in any order lose some pages and keep later
    // ones.
    enum class Writes { in_order, in_any_order };
    void visit(const std::function<void(const std::filesystem::path& left, int marks)>& check,
        Writes writes = Writes::in_order) const
    {
        // Must come first: what `check` opens would otherwise be noted in `calls` while the loop
        // below walks through it.
        install_file_system(nullptr);
        constexpr Left all_states[] {
            Left::nothing, Left::all, Left::torn, Left::zeros, Left::odd_pages, Left::even_pages};
        // The two states with lost pages stand last, so that they can be left off for disks that
        // write in order.
        const auto states = std::span(all_states).first(writes == Writes::in_order ? 4 : 6);
        Disk disk = start;
        int marks = 0;
        // The marks belong to the key, since the same files can be right before a mark and wrong
        // after it.
        std::set<std::pair<int, std::map<std::string, std::string>>> seen;
        // Runs one step past the last call, so that both the untouched folder and the finished
        // work are visited.
        for (std::size_t done = 0; done <= calls.size(); ++done) {
            // Name changes reach the disk in their order, so a cut can leave the first none, one,
            // two and so on up to all of them, each combined with every state of the contents.
            for (std::size_t names = 0; names <= disk.name_calls.size(); ++names)
                for (const Left left : states)
                    if (const auto files = disk.after_cut(names, left); seen.emplace(marks, files).second)
                        show(files, marks, check);
            if (done == calls.size())
                break;
            marks += calls[done].kind == Call::mark;
            disk.apply(calls[done]);
        }
    }

    int open(const std::string& path, int flags, int mode) override
    {
        const std::lock_guard guard(lock);
        const int file = real.open(path, flags, mode);
        if (file < 0)
            return file;
        // The system gives numbers of closed files out again. A failure still to be told to the
        // old file mustn't reach the new one.
        told_later.erase(file);
        const std::string name = name_of(path);
        // Decided by the names known here, since the flags don't tell whether the file existed.
        const bool created = !current.contains(name);
        if (created) {
            current[name] = new_file("");
            calls.push_back({.kind = Call::create, .file = current[name], .name = name});
        } else if (flags & O_TRUNC) {
            // `at` stays 0, the new length.
            calls.push_back({.kind = Call::truncate, .file = current[name]});
        }
        // Ties the number to the file and not to its name, so writes after a rename still go to
        // the right content.
        open_files[file] = current[name];
        return file;
    }
    long write_at(int file, std::span<const std::byte> data, long long at) override
    {
        const std::lock_guard guard(lock);
        // Noted after the real call and with the length it returned, so a short write adds only
        // what was written.
        const long written = real.write_at(file, data, at);
        if (written > 0)
            calls.push_back({.kind = Call::write,
                .file = open_files[file],
                .at = static_cast<std::size_t>(at),
                .data = {reinterpret_cast<const char*>(data.data()), static_cast<std::size_t>(written)}});
        return written;
    }
    int truncate(int file, long long length) override
    {
        const std::lock_guard guard(lock);
        calls.push_back(
            {.kind = Call::truncate, .file = open_files[file], .at = static_cast<std::size_t>(length)});
        return real.truncate(file, length);
    }
    int sync(int file) override
    {
        std::unique_lock guard(lock);
        // Resets the flag in the same step, so that one sync is refused and no more.
        const bool refused = std::exchange(refuses_sync, false);
        // Notes the failure for each number that belongs to the same file, the caller's included.
        // The caller hears of it below, the others at their own next sync.
        for (const auto& [other, of] : open_files)
            if (refused && of == open_files[file])
                told_later.insert(other);
        calls.push_back({.kind = refused ? Call::forget : Call::sync, .file = open_files[file]});
        const bool fails = told_later.erase(file) != 0;
        // Released before the wait, so that other threads can write during a slow sync. Their
        // calls then stand behind this sync in the list and don't count as saved by it.
        guard.unlock();
        std::this_thread::sleep_for(sync_takes.load());
        // Set after the sleep, which may change errno itself. A real sync that fails puts its own
        // value there.
        errno = EIO;
        return fails ? -1 : real.sync(file);
    }
    int rename(const std::string& from, const std::string& to) override
    {
        const std::lock_guard guard(lock);
        // The content moves to the new name, and what that name stood for before is no longer
        // reachable by it.
        current[name_of(to)] = current[name_of(from)];
        current.erase(name_of(from));
        calls.push_back({.kind = Call::rename, .name = name_of(from), .to = name_of(to)});
        return real.rename(from, to);
    }
    int remove(const std::string& path) override
    {
        const std::lock_guard guard(lock);
        current.erase(name_of(path));
        calls.push_back({.kind = Call::remove, .name = name_of(path)});
        return real.remove(path);
    }
    int sync_folder(const std::string& path) override
    {
        const std::lock_guard guard(lock);
        // Whatever the path, this makes all earlier name changes safe in the replay.
        calls.push_back({.kind = Call::sync_folder});
        return real.sync_folder(path);
    }

private:
    // What became of the writes that weren't safe yet.
    enum class Left { nothing, all, torn, zeros, odd_pages, even_pages };

    // Each kind fills only the fields it needs. `file` is a place in the list of files, and `at`
    // is an offset for a write but the new length for a truncate.
    struct Call {
        enum Kind { create, write, truncate, sync, forget, rename, remove, sync_folder, mark } kind;
        std::size_t file = 0;
        std::size_t at = 0;
        std::string data = {};
        std::string name = {};
        std::string to = {};
    };

    // `safe` is the content as of the last sync, `unsafe` the writes and truncations since then,
    // in their order.
    struct File {
        std::string safe;
        std::vector<Call> unsafe;

        std::string after_cut(Left left) const
        {
            std::string content = safe;
            for (const Call& call : unsafe) {
                if (left == Left::nothing)
                    break;
                // Only the last call can be caught half done by a cut; those before it count as
                // finished.
                const bool last = &call == &unsafe.back();
                std::string data = call.data;
                // Keeps half of the write, rounded down to whole blocks of 512 bytes: of 2000
                // bytes 512 stay, and of fewer than 1024 none.
                if (last && left == Left::torn)
                    data.resize(data.size() / 2 / 512 * 512);
                // A truncate carries no data, so the steps below leave the content as it is here.
                if (call.kind == Call::truncate)
                    content.resize(call.at);
                // Needs the old length of the content, so it must run before the content grows.
                if (last && left == Left::zeros)
                    blank_what_grows(content, call.at, data);
                // Covers a write behind the end too, where replace would throw; the gap is filled
                // with zeros. In the states with lost pages the file has its full length, and a
                // new page that was lost reads as zeros.
                content.resize(std::max(content.size(), call.at + data.size()));
                if (left == Left::odd_pages || left == Left::even_pages)
                    keep_some_pages(content, call.at, data, left == Left::odd_pages);
                else
                    content.replace(call.at, data.size(), data);
            }
            return content;
        }

        // Its place is there already, but nothing in it yet. What was there before it grew stays.
        static void blank_what_grows(const std::string& content, std::size_t at, std::string& data)
        {
            // The part of the data that lies over existing content. With 1000 bytes there and 500
            // written at 800, that is 200: those keep their old content and the other 300 become
            // zeros. The inner min keeps the subtraction from going below zero when the write
            // starts behind the end.
            const std::size_t old = std::min(data.size(), content.size() - std::min(at, content.size()));
            std::fill(data.begin() + static_cast<std::ptrdiff_t>(old), data.end(), '\0');
            // Behind the end `at` would be no valid place in `content`, and replace would throw.
            if (old > 0)
                data.replace(0, old, content, at, old);
        }

        // The disk writes in an order of its own.
        static void keep_some_pages(
            std::string& content, std::size_t at, const std::string& data, std::size_t odd)
        {
            constexpr std::size_t page = 4096;
            for (std::size_t from = 0; from < data.size();) {
                // Pages are counted from the start of the file and not of the data. 5000 bytes at
                // 4000 fall into pieces of 96, 4096 and 808 bytes on pages 0, 1 and 2.
                const std::size_t length = std::min(page - (at + from) % page, data.size() - from);
                // With `odd` as 1 only the middle piece of that example is kept, with 0 the two
                // others.
                if ((at + from) / page % 2 == odd)
                    content.replace(at + from, length, data, from, length);
                from += length;
            }
        }
    };

    // Names and contents become safe apart from each other, as on a real disk: a synced file can
    // still lack its name until the folder is synced. Files are never taken out of `files`, so
    // their numbers stay valid after a remove or a rename.
    struct Disk {
        std::map<std::string, std::size_t> names;
        std::vector<Call> name_calls;  // not safe yet; they reach the disk in their order
        std::vector<File> files;

        void apply(const Call& call)
        {
            if (call.kind == Call::write || call.kind == Call::truncate) {
                files[call.file].unsafe.push_back(call);
            } else if (call.kind == Call::sync) {
                File& file = files[call.file];
                // What was written up to now becomes the safe content, and nothing is left to
                // lose.
                file = {file.after_cut(Left::all), {}};
            } else if (call.kind == Call::forget) {
                // The writes are gone for good: a later sync that succeeds doesn't bring them
                // back.
                files[call.file].unsafe.clear();
            } else if (call.kind == Call::sync_folder) {
                names = names_after(name_calls.size());
                name_calls.clear();
            } else if (call.kind != Call::mark) {
                // Only create, rename and remove get here.
                name_calls.push_back(call);
            }
        }
        std::map<std::string, std::size_t> names_after(std::size_t count) const
        {
            auto result = names;
            for (const Call& call : std::span(name_calls).first(count)) {
                if (call.kind == Call::create)
                    result[call.name] = call.file;
                // `at` throws if the name isn't known, which shows a rename of a file that wasn't
                // watched.
                if (call.kind == Call::rename)
                    result[call.to] = result.at(call.name);
                // A rename and a remove both take the old name away.
                if (call.kind != Call::create)
                    result.erase(call.name);
            }
            return result;
        }
        std::map<std::string, std::string> after_cut(std::size_t name_count, Left left) const
        {
            std::map<std::string, std::string> result;
            for (const auto& [name, file] : names_after(name_count))
                result[name] = files[file].after_cut(left);
            return result;
        }
    };

    static std::string name_of(const std::string& path) { return std::filesystem::path(path).filename(); }
    // Files made later are put into `start` too, without a name there. The replay begins with a
    // copy of `start`, so their numbers are valid in it before their create call comes.
    std::size_t new_file(std::string content)
    {
        start.files.push_back({std::move(content), {}});
        return start.files.size() - 1;
    }
    static void show(const std::map<std::string, std::string>& files, int marks,
        const std::function<void(const std::filesystem::path&, int)>& check)
    {
        // Each state gets a folder of its own, so nothing of the state before it is mixed in.
        const Scratch left;
        for (const auto& [name, content] : files)
            std::ofstream(left.folder / name, std::ios::binary) << content;
        check(left.folder, marks);
    }

    std::filesystem::path folder;
    Disk start;
    // The names as the running program sees them, whereas `start.names` stays as it was at the
    // beginning.
    std::map<std::string, std::size_t> current;
    // Closing isn't watched, so a number stays here until open gives it out again.
    std::map<int, std::size_t> open_files;
    std::vector<Call> calls;
    bool refuses_sync = false;
    // The numbers of open files that have yet to hear of a refused sync.
    std::set<int> told_later;
    // Guards the lists against saves in several threads. visit doesn't take it, so these must be
    // done before it is called.
    std::mutex lock;
};

class FailingCall : public PassingFileSystem {
public:
    FailingCall(int which, int with)
        : left(which)
        , error(with)
    {
    }
    // Tells whether the chosen call was reached at all. remove isn't counted and doesn't fail, so
    // tidying up after a failure still works.
    bool failed() const { return left < 0; }

    int open(const std::string& path, int flags, int mode) override
    {
        return fails() ? -1 : real.open(path, flags, mode);
    }
    long write_at(int file, std::span<const std::byte> data, long long at) override
    {
        return fails() ? -1 : real.write_at(file, data, at);
    }
    int truncate(int file, long long length) override { return fails() ? -1 : real.truncate(file, length); }
    int sync(int file) override { return fails() ? -1 : real.sync(file); }
    int close(int file) override
    {
        // The file is really closed even when a failure is reported; otherwise each such test
        // would leave one open.
        const int closed = real.close(file);
        return fails() ? -1 : closed;
    }
    int rename(const std::string& from, const std::string& to) override
    {
        return fails() ? -1 : real.rename(from, to);
    }
    int sync_folder(const std::string& path) override { return fails() ? -1 : real.sync_folder(path); }

private:
    bool fails()
    {
        errno = error;
        // With 0 the first call fails. The count then goes below zero, so later calls pass.
        return left-- == 0;
    }

    int left;
    int error;
};
