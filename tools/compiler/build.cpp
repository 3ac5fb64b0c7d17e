#include "tools/compiler/build.h"

#include "tools/compiler/archive.h"
#include "tools/compiler/code.h"
#include "tools/compiler/form.h"

#include <algorithm>
#include <filesystem>
#include <map>

namespace compiler {

namespace fs = std::filesystem;

namespace {

class Build {
public:
    explicit Build(Folders in)
        : folders(std::move(in))
    {
    }

    std::vector<std::string> run()
    {
        read_archives();
        attempt([&] { check_archives(); });
        if (refusals.empty())
            attempt([&] { write_code(); });
        return refusals;
    }

private:
    template <class Work> void attempt(const Work& work)
    {
        try {
            work();
        } catch (const Refusal& refusal) {
            refusals.push_back(refusal.message);
        }
    }

    void read_archives()
    {
        std::vector<fs::path> files;
        for (const auto& entry : fs::directory_iterator(folders.sources + "/archives"))
            if (entry.path().extension() == ".yaml")
                files.push_back(entry.path());
        std::ranges::sort(files);
        for (const fs::path& file : files)
            attempt([&] {
                const std::string name = file.filename().string();
                const Node source = read_source(file.string(), "data/archives/" + name);
                Archive archive = read_archive(source, name);
                if (code_text(archive.code) + ".yaml" != name)
                    source.refuse("this file must be called " + code_text(archive.code) + ".yaml");
                for (const FormSource& form : archive.forms)
                    check_expectations(form);
                archives.push_back(std::move(archive));
            });
        attempt([&] {
            const Node source = read_source(folders.sources + "/common/records.yaml", "data/common/records.yaml");
            for (Archive& archive : read_undescribed(source))
                archives.push_back(std::move(archive));
        });
        std::ranges::stable_sort(archives, {}, &Archive::number);
    }

    void check_archives() const
    {
        std::map<int, const Archive*> numbers;
        std::map<Code, const Archive*> codes;
        for (const Archive& archive : archives) {
            if (const auto [other, fresh] = numbers.emplace(archive.number, &archive); !fresh)
                archive.at.refuse("the number " + std::to_string(archive.number) + " belongs to "
                    + code_text(other->second->code) + "; take the next free one");
            if (const auto [other, fresh] = codes.emplace(archive.code, &archive); !fresh)
                archive.at.refuse(code_text(archive.code) + " is described at " + other->second->at.place()
                    + " too; remove one");
        }
    }

    void write_code() const
    {
        const std::string records = folders.generated + "/records";
        fs::create_directories(records);
        for (const Archive& archive : archives)
            if (!archive.fields.empty())
                write_if_changed(records + "/" + code_text(archive.code) + ".h", fields_header(archive));
        write_if_changed(records + "/archives.cpp", database_source(archives));
        write_if_changed(records + "/definitions.cpp", definitions_source(archives));
    }

    Folders folders;
    std::vector<Archive> archives;
    std::vector<std::string> refusals;
};

}

std::vector<std::string> build(const Folders& folders)
{
    return Build(folders).run();
}

}
