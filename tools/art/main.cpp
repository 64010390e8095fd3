// artbake FROM-FOLDER TO-FOLDER DRAWN-FOLDER PALETTE: draws every SVG below a folder and lays the pictures side by side on a few pages.
// DRAWN-FOLDER keeps each drawing, so that the next time only changed ones are drawn. The game doesn't need it.
//
// A picture's file name is the sprite's name. One unit of its drawing is a pixel at a screen height of 1080, and 100 of them
// are one unit of the world. What differs stands in .art files beside the drawings, for the drawings of that folder:
//
//     all { density: 0.5 }                               drawn coarser, for what is far away
//     panel { border: [24 24 24 24] }                    left, bottom, right and top edges that keep their size
//     grid { texture }                                   on a page of its own, so that it can repeat
//     border { strip }                                   the same, but it repeats only sideways
//     all { apart }                                      a page for each first word of their names, as only one of them is shown at a time
//
// A drawing can show others: <use href="courier-head.svg" transform="rotate(9)"/>
// Colours come from the palette: class="cyan" fills, class="cyan-line" strokes, class="cyan-stop" is for gradients.
#include "engine/draw/page.h"
#include "tools/source.h"
#include <algorithm>
#include <atomic>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <lz4hc.h>
#include <map>
#include <regex>
#include <spawn.h>
#include <sys/wait.h>
#include <thread>
#define STB_IMAGE_IMPLEMENTATION
#define STBI_ONLY_PNG
#define STB_RECT_PACK_IMPLEMENTATION
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wmissing-field-initializers"
#include <stb/stb_image.h>
#include <stb/stb_rect_pack.h>
#pragma GCC diagnostic pop

namespace fs = std::filesystem;
extern char** environ;

// How wide and high a page may be: as much as every device allows, since each page more takes a draw call.
constexpr int MostPageSize = 2048;
constexpr int Gap = 8;                                    // pixels between pictures
constexpr int Grid = 4;                                   // all places are multiples of it, so that half and quarter sizes stay clean

struct Settings {
    float density = 1;                                    // pixels for one unit of the drawing
    float pixelsPerUnit = 100;
    Vec2 pivot{0.5f, 0.5f};
    std::vector<float> border;
    bool texture = false, strip = false, apart = false;
    void Describe(Fields& f) { FIELDS(density, pixelsPerUnit, pivot, border, texture, strip, apart); f["density"].Range(0.05f, 8); }
};

struct Picture {
    std::string name, group;
    fs::path source, drawn;
    Settings settings;
    int width = 0, height = 0;                            // in pixels, the clear margin included
    int left = 0, top = 0, right = 0, bottom = 0;         // the part of the picture that is kept
    std::vector<uint8_t> pixels;
    int page = 0, x = 0, y = 0;
};

static void WriteStyles(const fs::path& palette, const fs::path& to) {
    std::ofstream out(to);
    Data file = ReadSource(palette);
    for (auto& [_, colors] : file.items) for (auto& [name, color] : colors.items) {
        auto& c = color.text;
        out << "." << name << "{fill:" << c << "} ." << name << "-line{stroke:" << c << "} ." << name << "-stop{stop-color:" << c << "}\n";
    }
}

static std::vector<Picture> FindPictures(const fs::path& folder, SourceLoader& loader) {
    std::vector<Picture> pictures;
    std::map<fs::path, Data> settings;
    for (auto& f : fs::recursive_directory_iterator(folder)) {
        if (f.path().extension() == ".art") settings[f.path().parent_path()].Overlay(ReadSource(f.path()));
        if (f.path().extension() != ".svg") continue;
        Picture p{.name = f.path().stem().string(), .source = f.path()};
        auto inside = fs::relative(f.path(), folder);
        p.group = inside.has_parent_path() ? inside.begin()->string() : "";
        pictures.push_back(std::move(p));
    }
    std::sort(pictures.begin(), pictures.end(), [](auto& a, auto& b) { return std::tie(a.group, a.name) < std::tie(b.group, b.name); });
    std::map<std::string, fs::path> names;
    for (auto& p : pictures) {
        auto [other, fresh] = names.emplace(p.name, p.source);
        if (!fresh) loader.Complain(p.source.string() + " has the same name as " + other->second.string());
        const Data& own = settings[p.source.parent_path()];
        for (const char* name : {"all", p.name.c_str()}) if (auto* d = own.Find(name)) LoadRecord(&p.settings, TypeInfoOf<Settings>(), *d, loader);
        if (!p.settings.border.empty() && p.settings.border.size() != 4) loader.Complain(p.source.string() + ": a border has four numbers");
    }
    for (auto& [place, data] : settings) for (auto& [name, d] : data.items)
        if (name != "all" && !names.count(name)) loader.Complain(d, "there is no drawing '" + name + "'");
    return pictures;
}

// Writes the drawings that another one shows into a copy of it: an embedded picture couldn't use the palette.
static void Assemble(Picture& p, const fs::path& cache, SourceLoader& loader) {
    static const std::regex use("<use href=\"([^\"#]+)\"([^>]*)/>");
    std::string text = ReadWholeFile(p.source).value_or(""), whole;
    auto end = text.cbegin();
    for (std::sregex_iterator m(text.begin(), text.end(), use), none; m != none; ++m) {
        fs::path other = p.source.parent_path() / m->str(1);
        auto shown = ReadWholeFile(other);
        if (!shown) return loader.Complain(p.source.string() + ": there is no " + other.string());
        whole.append(end, (*m)[0].first);
        size_t from = shown->find('>', shown->find("<svg")) + 1;
        whole += "<g" + m->str(2) + ">" + shown->substr(from, shown->rfind("</svg>") - from) + "</g>";
        end = (*m)[0].second;
    }
    if (whole.empty()) return;
    whole.append(end, text.cend());
    p.source = cache / (p.name + ".svg");
    if (ReadWholeFile(p.source) != whole) std::ofstream(p.source) << whole;
}

// Draws what is newer than its picture, on all processors.
static bool DrawPictures(std::vector<Picture>& pictures, const fs::path& cache, const fs::path& styles) {
    std::atomic<size_t> next = 0;
    std::atomic<bool> good = true;
    auto work = [&] {
        for (size_t i; (i = next++) < pictures.size();) {
            Picture& p = pictures[i];
            char density[32];
            std::snprintf(density, sizeof density, "%g", double(p.settings.density));
            p.drawn = cache / (p.name + "@" + density + ".png");
            if (fs::exists(p.drawn) && fs::last_write_time(p.drawn) > std::max(fs::last_write_time(p.source), fs::last_write_time(styles))) continue;
            std::string out = p.drawn.string() + ".part", in = p.source.string(), css = styles.string();
            const char* words[] = {"rsvg-convert", "-z", density, "-s", css.c_str(), "-o", out.c_str(), in.c_str(), nullptr};
            pid_t child;
            int status = 1;
            if (posix_spawnp(&child, words[0], nullptr, nullptr, const_cast<char**>(words), environ) == 0) waitpid(child, &status, 0);
            if (status) { good = false; std::fprintf(stderr, "%s can't be drawn\n", in.c_str()); }
            else fs::rename(out, p.drawn);                // an interrupted build leaves no half picture that looks finished
        }
    };
    std::vector<std::thread> threads;
    for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); i++) threads.emplace_back(work);
    for (auto& t : threads) t.join();
    return good;
}

static bool ReadPixels(Picture& p) {
    int parts;
    uint8_t* pixels = stbi_load(p.drawn.c_str(), &p.width, &p.height, &parts, 4);
    if (!pixels) return false;
    p.pixels.assign(pixels, pixels + size_t(p.width) * size_t(p.height) * 4);
    stbi_image_free(pixels);
    p.right = p.width;
    p.bottom = p.height;
    if (p.settings.texture || p.settings.strip || !p.settings.border.empty()) return true;
    p.left = p.width;
    p.top = p.height;
    p.right = p.bottom = 0;
    for (int y = 0; y < p.height; y++) for (int x = 0; x < p.width; x++) if (p.pixels[(size_t(y) * size_t(p.width) + size_t(x)) * 4 + 3]) {
        p.left = std::min(p.left, x);
        p.right = std::max(p.right, x + 1);
        p.top = std::min(p.top, y);
        p.bottom = std::max(p.bottom, y + 1);
    }
    if (p.left >= p.right) {                              // nothing to see
        p.left = p.top = 0;
        p.right = p.bottom = 1;
    }
    p.left = std::max(0, p.left - 1);                     // a clear pixel around it keeps rotated edges smooth
    p.top = std::max(0, p.top - 1);
    p.right = std::min(p.width, p.right + 1);
    p.bottom = std::min(p.height, p.bottom + 1);
    return true;
}

struct Page { std::string file; int width = 0, height = 0; int repeat = 0; };             // `repeat` is a TextureRepeat

static void WritePage(const fs::path& folder, const Page& page, const std::vector<Picture*>& pictures) {
    std::vector<uint8_t> pixels(size_t(page.width) * size_t(page.height) * 4);
    int frame = page.repeat ? 0 : Gap / 2;                // edge pixels are repeated, so that neighbours never bleed in
    for (const Picture* p : pictures) {
        int w = p->right - p->left, h = p->bottom - p->top;
        for (int y = -frame; y < h + frame; y++) for (int x = -frame; x < w + frame; x++) {
            int toX = p->x + x, toY = p->y + y;
            if (toX < 0 || toY < 0 || toX >= page.width || toY >= page.height) continue;
            size_t from = size_t(p->top + std::clamp(y, 0, h - 1)) * size_t(p->width) + size_t(p->left + std::clamp(x, 0, w - 1));
            std::memcpy(&pixels[(size_t(toY) * size_t(page.width) + size_t(toX)) * 4], &p->pixels[from * 4], 4);
        }
    }
    MultiplyByOpacity(pixels.data(), pixels.data(), pixels.size() / 4);
    std::ofstream out(folder / page.file, std::ios::binary);
    ForEachStrip(page.width, page.height, [&](int top, int rows) {
        const int size = page.width * rows * 4;
        std::vector<char> packed(size_t(LZ4_compressBound(size)));
        const char* from = reinterpret_cast<const char*>(&pixels[size_t(top) * size_t(page.width) * 4]);
        int32_t length = LZ4_compress_HC(from, packed.data(), size, int(packed.size()), LZ4HC_CLEVEL_MAX);
        out.write(reinterpret_cast<const char*>(&length), sizeof length).write(packed.data(), length);
    });
    if (!out.flush()) throw std::runtime_error((folder / page.file).string() + " can't be written");
}

// Finds the pictures' places on the smallest page that holds them all. False when it would be too large.
static bool Pack(const std::vector<Picture*>& pictures, Page& page) {
    std::vector<stbrp_rect> rects;
    int widest = 0;
    for (const Picture* p : pictures) {
        rects.push_back({int(rects.size()), (p->right - p->left + Gap + Grid - 1) / Grid, (p->bottom - p->top + Gap + Grid - 1) / Grid});
        widest = std::max(widest, rects.back().w);
    }
    constexpr int Most = MostPageSize / Grid;
    int least = Most * Most + 1;
    for (int width = widest; width <= Most; width += 16) {
        std::vector<stbrp_node> nodes{size_t(width)};
        stbrp_context context;
        stbrp_init_target(&context, width, std::min(Most, least / width), nodes.data(), width);
        if (!stbrp_pack_rects(&context, rects.data(), int(rects.size()))) continue;
        int right = 0, bottom = 0;
        for (auto& r : rects) {
            right = std::max(right, r.x + r.w);
            bottom = std::max(bottom, r.y + r.h);
        }
        if (right * bottom >= least) continue;
        least = right * bottom;
        page.width = right * Grid;
        page.height = bottom * Grid;
        for (auto& r : rects) {
            Picture* p = pictures[size_t(r.id)];
            p->x = r.x * Grid + Gap / 2;
            p->y = r.y * Grid + Gap / 2;
        }
    }
    return page.width > 0;
}

// Lays the pictures of each group on pages of its own, in the order of their names: similar names are mostly drawn together.
static std::vector<Page> LayPages(std::vector<Picture>& pictures, const fs::path& to) {
    std::vector<Page> pages;
    std::map<std::string, std::vector<Picture*>> groups;
    for (auto& p : pictures) {
        const bool alone = p.settings.texture || p.settings.strip;
        const int most = MostPageSize - (alone ? 0 : Gap);
        if (std::max(p.right - p.left, p.bottom - p.top) > most) throw std::runtime_error(p.source.string() + " is wider or higher than " + std::to_string(most) + " pixels");
        if (!alone) { groups[p.settings.apart ? p.name.substr(0, p.name.find('-')) : p.group].push_back(&p); continue; }
        p.page = int(pages.size());
        pages.push_back({p.name + ".page", p.width, p.height, p.settings.strip ? 1 : 2});
        WritePage(to, pages.back(), {&p});
    }
    for (auto& [group, rest] : groups) for (int number = 1; !rest.empty(); number++) {
        const std::string file = (group.empty() ? "art" : group) + std::to_string(number) + ".page";
        std::vector<Picture*> placed;
        Page page{file};
        for (Picture* next : rest) {
            placed.push_back(next);
            Page larger{file};
            if (Pack(placed, larger)) { page = larger; continue; }
            placed.pop_back();
            break;
        }
        for (Picture* p : placed) p->page = int(pages.size());
        WritePage(to, page, placed);
        pages.push_back(page);
        rest.erase(rest.begin(), rest.begin() + long(placed.size()));
    }
    return pages;
}

// The list of pages and sprites that engine/draw/art.cpp reads. Each has a line, the pages first, as sprites name theirs by its number:
//
//     page FILE WIDTH HEIGHT REPEAT                      a TextureRepeat
//     sprite NAME PAGE  X Y WIDTH HEIGHT                 where it lies on the page, in pixels from the upper left corner
//         WIDTH HEIGHT  LEFT BOTTOM WIDTH HEIGHT         its size in units of the drawing, and the part without clear margins
//         PIXELS-PER-UNIT PIVOT-X PIVOT-Y  LEFT BOTTOM RIGHT TOP       the last four are the edges that keep their size
static void WriteIndex(const std::vector<Picture>& pictures, const std::vector<Page>& pages, const fs::path& file) {
    std::ofstream out(file);
    for (auto& p : pages) out << "page " << p.file << " " << p.width << " " << p.height << " " << p.repeat << "\n";
    for (auto& p : pictures) {
        float unit = 1 / p.settings.density;              // sizes are in units of the drawing, however finely it was drawn
        int w = p.right - p.left, h = p.bottom - p.top;
        out << "sprite " << p.name << " " << p.page << "  " << p.x << " " << p.y << " " << w << " " << h << "  " << float(p.width) * unit << " " << float(p.height) * unit
            << "  " << float(p.left) * unit << " " << float(p.height - p.bottom) * unit << " " << float(w) * unit << " " << float(h) * unit
            << "  " << p.settings.pixelsPerUnit << " " << p.settings.pivot.x << " " << p.settings.pivot.y << " ";
        for (size_t i = 0; i < 4; i++) out << " " << (p.settings.border.empty() ? 0 : p.settings.border[i]);
        out << "\n";
    }
    if (!out.flush()) throw std::runtime_error(file.string() + " can't be written");
}

int main(int count, char** words) {
    if (count != 5) { std::fprintf(stderr, "artbake FROM-FOLDER TO-FOLDER DRAWN-FOLDER PALETTE\n"); return 2; }
    fs::path from = words[1], to = words[2], cache = words[3], styles = cache / "palette.css", palette = words[4];
    try {
        fs::create_directories(to);
        fs::create_directories(cache);
        if (!fs::exists(styles) || fs::last_write_time(styles) < fs::last_write_time(palette)) WriteStyles(palette, styles);
        SourceLoader loader;
        auto pictures = FindPictures(from, loader);
        for (auto& p : pictures) Assemble(p, cache, loader);
        if (loader.faults || !DrawPictures(pictures, cache, styles)) return 1;
        for (auto& p : pictures) if (!ReadPixels(p)) { std::fprintf(stderr, "%s can't be read\n", p.drawn.c_str()); return 1; }
        auto pages = LayPages(pictures, to);
        WriteIndex(pictures, pages, to / "index");
    } catch (const std::exception& e) {
        std::fprintf(stderr, "%s\n", e.what());
        return 1;
    }
}
