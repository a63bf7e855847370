#include "platform/desktop/batch.h"

#include <stdexcept>

namespace {
constexpr char pictureVertex[] = R"(
attribute vec2 position, spot;
attribute vec4 color;
uniform vec4 view;
uniform vec3 maskX, maskY;
varying vec2 at, maskAt;
varying vec4 shade;
void main() {
    at = spot;
    shade = color;
    maskAt = vec2(dot(maskX, vec3(position, 1.0)), dot(maskY, vec3(position, 1.0)));
    gl_Position = vec4(position * view.xy + view.zw, 0.0, 1.0);
})";

constexpr char head[] = R"(
precision highp float;
varying vec2 at, maskAt;
varying vec4 shade;
uniform sampler2D picture;
uniform mat3 tones;
uniform vec3 light;
vec4 toned() {
    vec4 color = texture2D(picture, at) * shade;
    return vec4(clamp(tones * color.rgb + light * color.a, 0.0, color.a), color.a);
}
)";

constexpr char plainFragment[] = R"(
void main() { gl_FragColor = texture2D(picture, at) * shade; })";

constexpr char flatFragment[] = "void main() { gl_FragColor = shade; }";

constexpr char tonedFragment[] = "void main() { gl_FragColor = toned(); }";

constexpr char maskedFragment[] = R"(
uniform sampler2D mask;
uniform vec4 maskPart, maskEdge;
uniform vec2 maskSize;  // pixels: its border fades out over one
void main() {
    vec2 inside = clamp((0.5 - abs(maskAt - 0.5)) * maskSize + 0.5, 0.0, 1.0);
    vec2 spot = clamp(maskPart.xy + maskAt * maskPart.zw, maskEdge.xy, maskEdge.zw);
    gl_FragColor = toned() * (texture2D(mask, spot).r * inside.x * inside.y);
})";

constexpr char blurFragment[] = R"(
uniform vec2 way;
uniform float sigma;
void main() {
    vec4 sum = vec4(0.0);
    float total = 0.0;
    for (int i = -12; i <= 12; ++i) {
        float weight = exp(-float(i * i) / (2.0 * sigma * sigma));
        sum += texture2D(picture, at + way * float(i)) * weight;
        total += weight;
    }
    gl_FragColor = sum / total * shade;
})";

constexpr char fillFragment[] = R"(
uniform vec4 from, to, base, form;  // form: centre and radii
uniform float aspect, seed, rays;

float random(float n) { return fract(sin(n * 12.9898 + seed * 0.731) * 43758.5453); }
float noise(float angle, float count) {  // the same after a whole turn
    float n = angle * count, i = floor(n);
    return mix(random(mod(i, count) + count), random(mod(i + 1.0, count) + count), smoothstep(0.0, 1.0, n - i));
}

void main() {
    vec2 way = (at - form.xy) * vec2(1.0, aspect);
    float far = length(way);
    vec4 color;
    if (rays > 0.5) {
        float angle = atan(way.y, way.x) / 6.2831853 + 0.5;
        float beam = 0.5 * noise(angle, 23.0) + 0.35 * noise(angle, 41.0) + 0.15 * noise(angle, 7.0);
        beam = smoothstep(0.3, 0.7, beam);
        float core = 1.0 - smoothstep(0.0, 0.35, far);
        float glow = clamp(beam + core, 0.0, 1.0);
        color = mix(to, from, glow) * vec4(vec3(0.3 + 0.7 * glow), 1.0);
        color *= (0.25 + 0.75 * max(beam, core)) * (1.0 - smoothstep(0.12, 0.5, far));
    } else {
        float width = max(form.w - form.z, 0.0001);
        color = mix(from, to, clamp((far - form.z) / width, 0.0, 1.0));
        if (base.a > 0.0) color = mix(color, base, smoothstep(form.w, form.w + width, far));
    }
    gl_FragColor = color * shade.a;
})";

GLuint compile(GLenum kind, const std::string& source) {
    GLuint shader = glCreateShader(kind);
    const char* text = source.c_str();
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    GLint good = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
    if (good) return shader;
    char why[500];
    glGetShaderInfoLog(shader, sizeof why, nullptr, why);
    throw std::runtime_error(std::string("A shader cannot be used: ") + why);
}

GLuint link(const char* fragment) {
    GLuint program = glCreateProgram();
    GLuint parts[] = {
        compile(GL_VERTEX_SHADER, pictureVertex), compile(GL_FRAGMENT_SHADER, std::string(head) + fragment)};
    for (GLuint part : parts) glAttachShader(program, part);
    const char* attributes[] = {"position", "spot", "color"};
    for (GLuint i = 0; i < 3; ++i) glBindAttribLocation(program, i, attributes[i]);
    glLinkProgram(program);
    for (GLuint part : parts) glDeleteShader(part);
    return program;
}

void setColor(GLint place, const Color& c) {
    glUniform4f(place, float(c.r * c.a), float(c.g * c.a), float(c.b * c.a), float(c.a));
}
}  // namespace

PixelBox PixelBox::round(const Box& box, double margin) {
    auto whole = [](double x) { return int(std::clamp(x, -1e6, 1e6)); };
    return {whole(std::floor(box.x - margin)), whole(std::floor(box.y - margin)),
        whole(std::ceil(box.right() + margin)), whole(std::ceil(box.bottom() + margin))};
}

Tones Tones::of(const Filter& filter) {
    constexpr float grey[] = {0.299f, 0.587f, 0.114f};
    Tones tones;
    auto amount = float(filter.amount);
    auto saturate = [&](float part) {
        for (size_t from = 0; from < 3; ++from)
            for (size_t to = 0; to < 3; ++to)
                tones.mix[from * 3 + to] = grey[from] * (1 - part) + (from == to ? part : 0);
    };
    if (filter.kind == Filter::brightness) tones.light = {amount, amount, amount};
    if (filter.kind == Filter::exposure)
        for (float& part : tones.mix) part *= std::exp2(amount);
    if (filter.kind == Filter::saturation) saturate(amount);
    if (filter.kind == Filter::grayscale) saturate(0);
    if (filter.kind == Filter::duotone) {
        const Color &dark = filter.dark, &light = filter.light;
        tones.light = {float(dark.r), float(dark.g), float(dark.b)};
        float way[] = {float(light.r - dark.r), float(light.g - dark.g), float(light.b - dark.b)};
        for (size_t from = 0; from < 3; ++from)
            for (size_t to = 0; to < 3; ++to) tones.mix[from * 3 + to] = grey[from] * way[to];
    }
    return tones;
}

Batch::Batch(Textures& textures)
    : white_(textures.add({1, 1, {~0u}})), vertices_(maxVertices), indices_(maxVertices * 3) {
    glGenBuffers(1, &buffer_);
}

Batch::~Batch() {
    for (GLuint program : programs_) glDeleteProgram(program);
    glDeleteBuffers(1, &buffer_);
}

// Each is made when it is first needed: the first picture of the app needs but one.
void Batch::use(Kind kind) {
    static constexpr const char* fragments[] = {
        plainFragment, flatFragment, tonedFragment, maskedFragment, blurFragment, fillFragment};
    auto& program = programs_[kind];
    if (!program) program = link(fragments[kind]);
    glUseProgram(program);
}

// The driver finishes a program only when it draws with it, once for the window and once for pictures: here something
// of no size.
void Batch::getReady(const PixelBox& window) {
    if (std::exchange(isReady_, true)) return;
    Vertex middle{float(window.right) / 2, float(window.bottom) / 2, 0, 0, 0};
    Vertex corners[] = {middle, middle, middle, middle};
    for (GLuint target : {0u, white_->page->framebuffer()}) {
        setSurface({target, window, {window}, target == 0});
        for (int kind = 0; kind < kinds; ++kind) {
            setLook({.isPlain = false});
            kind_ = Kind(kind);
            quad(*white_->page, corners);
            setLook({});
        }
    }
}

void Batch::setSurface(const Surface& surface) {
    flush();
    page_ = nullptr;  // it may be gone
    surface_ = surface;
    glBindFramebuffer(GL_FRAMEBUFFER, surface.framebuffer);
    glViewport(0, 0, surface.area.width(), surface.area.height());
    clip_ = surface.area;
}

void Batch::clear(const Color& color) {
    glClearColor(float(color.r * color.a), float(color.g * color.a), float(color.b * color.a), float(color.a));
    for (auto& part : surface_.parts) {
        setScissor(part);
        if (part == surface_.area) glDisable(GL_SCISSOR_TEST);  // all of it: a blur looks beyond the area
        glClear(GL_COLOR_BUFFER_BIT);
    }
}

void Batch::setClip(const PixelBox& clip) {
    if (clip == clip_) return;
    flush();
    clip_ = clip;
}

PixelBox Batch::inSight(const PixelBox& box) const {
    PixelBox inside = box.cut(clip_), seen;
    for (auto& part : surface_.parts) seen = seen.with(inside.cut(part));
    return seen;
}

void Batch::setScissor(const PixelBox& box) {
    int top = surface_.isWindow ? surface_.area.bottom - box.bottom : box.top - surface_.area.top;
    glEnable(GL_SCISSOR_TEST);
    glScissor(box.left - surface_.area.left, top, box.width(), box.height());
}

void Batch::setLook(const Look& look) {
    if (look.isPlain && look_.isPlain) return;
    flush();
    look_ = look;
    bool isMasked = look.mask.texture || look.mask.fromPixels.determinant() != 0;
    kind_ = look.isPlain ? plain : isMasked ? masked : toned;
    if (!look_.mask.texture) look_.mask.texture = white_;
}

void Batch::startWith(const TexturePage& page) {
    flush();
    page_ = &page;
}

void Batch::addTriangles(const Mesh& mesh) {
    for (uint16_t corner : mesh.corners) indices_[indexCount_++] = uint16_t(vertexCount_ + corner);
    for (auto& point : mesh.points) vertices_[vertexCount_++] = point;
}

void Batch::flatMesh(const Mesh& mesh) {
    startWith(*white_->page);
    Kind before = std::exchange(kind_, flat);
    addTriangles(mesh);
    flush();
    kind_ = before;
}

void Batch::mesh(const Mesh& mesh) {
    bool hasWhite = page_ && page_->isShared;
    if (!hasWhite || vertexCount_ + mesh.points.size() > maxVertices ||
        indexCount_ + mesh.corners.size() > indices_.size())
        startWith(hasWhite ? *page_ : *white_->page);
    size_t first = vertexCount_;
    addTriangles(mesh);
    for (size_t i = first; i < vertexCount_; ++i)
        vertices_[i].u = 2.0f / float(page_->width), vertices_[i].v = 2.0f / float(page_->height);
}

void Batch::generated(const Mesh& mesh, const Fill& f) {
    startWith(*white_->page);
    Kind before = std::exchange(kind_, fill);
    use(fill);
    setColor(uniform("from"), f.from);
    setColor(uniform("to"), f.to);
    setColor(uniform("base"), f.base);
    glUniform4f(uniform("form"), float(f.x), float(f.y), float(f.inner), float(f.outer));
    glUniform1f(uniform("aspect"), float(f.aspect));
    glUniform1f(uniform("seed"), float(f.seed));
    glUniform1f(uniform("rays"), f.kind == Fill::Kind::rays);
    addTriangles(mesh);
    flush();
    kind_ = before;
}

void Batch::blurred(const TexturePage& page, const Vertex* corners, Point step, double sigma) {
    startWith(page);
    Kind before = std::exchange(kind_, blur);
    use(blur);
    glUniform2f(uniform("way"), float(step.x), float(step.y));
    glUniform1f(uniform("sigma"), float(sigma));
    quad(page, corners);
    flush();
    kind_ = before;
}

void Batch::copy(const TexturePage& page, const Vertex* corners) {
    auto sample = [&](GLint how) {
        glBindTexture(GL_TEXTURE_2D, page.id);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, how);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, how);
    };
    startWith(page);
    quad(page, corners);
    copies_ = true;
    sample(GL_NEAREST);
    flush();
    sample(GL_LINEAR);
    copies_ = false;
}

void Batch::flush() {
    if (!indexCount_) return;
    use(kind_);
    float width = float(surface_.area.width()), height = float(surface_.area.height());
    float up = surface_.isWindow ? -1 : 1;  // the window counts its rows from below
    glUniform4f(uniform("view"), 2 / width, up * 2 / height, -1 - 2 * float(surface_.area.left) / width,
        up * (-1 - 2 * float(surface_.area.top) / height));
    if (kind_ == toned || kind_ == masked) {
        glUniformMatrix3fv(uniform("tones"), 1, false, look_.tones.mix.data());
        glUniform3fv(uniform("light"), 1, look_.tones.light.data());
    }
    if (kind_ == masked) {
        auto& [texture, t] = look_.mask;
        float w = float(texture->page->width), h = float(texture->page->height);
        float x = float(texture->x) / w, y = float(texture->y) / h;
        float right = float(texture->width) / w, bottom = float(texture->height) / h;
        glUniform3f(uniform("maskX"), float(t.a), float(t.c), float(t.tx));
        glUniform3f(uniform("maskY"), float(t.b), float(t.d), float(t.ty));
        glUniform4f(uniform("maskPart"), x, y, right, bottom);
        glUniform4f(uniform("maskEdge"), x + 0.5f / w, y + 0.5f / h, x + right - 0.5f / w, y + bottom - 0.5f / h);
        glUniform2f(uniform("maskSize"), float(1 / std::max(1e-6, std::hypot(t.a, t.c))),
            float(1 / std::max(1e-6, std::hypot(t.b, t.d))));
        glUniform1i(uniform("mask"), 1);
        glActiveTexture(GL_TEXTURE1);
        glBindTexture(GL_TEXTURE_2D, texture->page->id);
        glActiveTexture(GL_TEXTURE0);
    }
    glBindTexture(GL_TEXTURE_2D, page_->id);
    copies_ ? glDisable(GL_BLEND) : glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    send();
    vertexCount_ = indexCount_ = 0;
}

// To each part of the surface only what reaches into it.
void Batch::send() {
    glBindBuffer(GL_ARRAY_BUFFER, buffer_);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(vertexCount_ * sizeof(Vertex)), vertices_.data(), GL_STREAM_DRAW);
    auto field = [](GLuint index, GLint size, GLenum type, size_t offset) {
        glEnableVertexAttribArray(index);
        glVertexAttribPointer(index, size, type, type == GL_UNSIGNED_BYTE, sizeof(Vertex), (void*)offset);
    };
    field(0, 2, GL_FLOAT, offsetof(Vertex, x));
    field(1, 2, GL_FLOAT, offsetof(Vertex, u));
    field(2, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, color));
    for (auto& part : surface_.parts) {
        PixelBox box = part.cut(clip_);
        if (box.isEmpty()) continue;
        reaching_.clear();
        for (auto corner = indices_.begin(); corner != indices_.begin() + long(indexCount_); corner += 3) {
            const Vertex &a = vertices_[corner[0]], &b = vertices_[corner[1]], &c = vertices_[corner[2]];
            bool isBeside = std::max({a.x, b.x, c.x}) <= box.left || std::min({a.x, b.x, c.x}) >= box.right;
            bool isAbove = std::max({a.y, b.y, c.y}) <= box.top, isBelow = std::min({a.y, b.y, c.y}) >= box.bottom;
            if (!isBeside && !isAbove && !isBelow) reaching_.insert(reaching_.end(), corner, corner + 3);
        }
        if (reaching_.empty()) continue;
        setScissor(box);
        glDrawElements(GL_TRIANGLES, GLsizei(reaching_.size()), GL_UNSIGNED_SHORT, reaching_.data());
        ++drawCalls;
    }
}
