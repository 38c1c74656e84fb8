/*
 * Draws through OpenGL 3.3. Each DrawCall takes one path through Draw: find or compile the program
 * for its shader, pass, keywords and flags, bring the mesh or list up to date in the driver, set
 * state, values and textures while skipping most of what the context already has, then name the
 * triangles. The driver's copies hang on their owners through DeviceCopy and carry version
 * numbers, so that unchanged data isn't sent again. SetTarget and SetFrame come before the draws
 * that they apply to. The record of what is bound holds only while nothing else changes the
 * context.
 */
#include <epoxy/gl.h>

#include <cstring>

#include "engine/render/BuiltInShaders.h"
#include "engine/render/Device.h"
#include "engine/render/DrawList.h"
#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/RenderTexture.h"
#include "engine/render/StockTextures.h"

namespace engine {

namespace {
// Each GlDevice raises it, so copies made under number 1 count as foreign once a second device has
// opened as number 2.
int contextNumber = 0;  ///< names of a context that is gone must not be freed in the next one
bool isContextOpen = false;

// What all copies in the driver share: the context they were made in. IsCurrent is false once the
// device is gone as well as under a later one, and the destructors then call nothing, since
// texture 7 of the old context may be somebody else's texture 7 in the new one.
struct Names {
    int context = contextNumber;
    bool IsCurrent() const { return isContextOpen && context == contextNumber; }
};

/// What is bound, so that nothing is bound twice. A name that is freed may come back as something else.
constexpr int uploadUnit = 15;  ///< programs use the ones below
// Slots for units 0 to 14; unit 15 has none, since BindForUpload binds there without asking. They
// are not members of the device because the destructors below, which don't know it, have to clear
// them.
GLuint boundTextures[uploadUnit] = {}, boundArray = 0;

// The driver's side of a texture or a target. `wrap` and `filter` begin at -1, which no wanted
// value equals, so the first Upload of a plain texture sets its sampling.
struct GlTexture : Names {
    GLuint name = 0, frame = 0, depth = 0;  ///< the last two belong to targets
    uint32_t version = 0;
    GLenum kind = GL_TEXTURE_2D;
    int width = 0, height = 0;
    int wrap = -1, filter = -1;
    // Set by SetTarget and cleared when Upload next hands the target out as a texture. The smaller
    // levels are thus built once after a series of draws, not after each of them.
    bool needsMipMaps = false;
    ~GlTexture() {
        if (!IsCurrent()) return;
        // Without a depth texture `depth` is 0, and the comparison then only touches slots that
        // are 0 already.
        for (GLuint& bound : boundTextures)
            if (bound == name || bound == depth) bound = 0;
        glDeleteTextures(1, &name);
        if (depth) glDeleteTextures(1, &depth);
        if (frame) glDeleteFramebuffers(1, &frame);
    }
};

// A vertex array and its two buffers, for a mesh or a draw list. Only meshes fill `parts`; a
// list's ranges come with each DrawCall.
struct GlMesh : Names {
    GLuint array = 0, vertices = 0, indices = 0;
    uint32_t version = 0;
    std::vector<std::pair<size_t, GLsizei>> parts;  ///< where its indices start, and their number
    ~GlMesh() {
        if (!IsCurrent()) return;
        if (boundArray == array) boundArray = 0;
        glDeleteVertexArrays(1, &array);
        glDeleteBuffers(1, &vertices);
        glDeleteBuffers(1, &indices);
    }
    // Does nothing the second time: a changed mesh keeps its names and only gets new contents.
    void Make() {
        if (array) return;
        glGenVertexArrays(1, &array);
        glGenBuffers(1, &vertices);
        glGenBuffers(1, &indices);
    }
};

// One value or sampler that a program asks for. OpenGL keeps uniforms with their program, so
// `last` stays right while other programs are in use.
struct Uniform {
    GLint place;
    GLenum type;
    int id;
    int unit = -1;  ///< of a sampler
    // Points into the shader's `properties`, whose elements must therefore stay where they are
    // while the program is used.
    const Shader::Property* standard = nullptr;
    float last[16];  ///< what the program has now
    bool isSet = false;
};

// One compiled variant of a pass. With two keywords there can be four of them for the same flags;
// each is made when a draw first asks for it.
struct Program {
    int pass;
    uint32_t keywords, flags;
    GLuint name = 0;  ///< 0: it did not compile
    GLint toWorld = -1, normalToWorld = -1, lightMapPlace = -1;
    // Empty at first, because a newly linked program holds matrices of zeros and has to be given
    // even the identity.
    std::optional<Matrix4> lastToWorld;  ///< most of a track lies where it was made
    std::vector<Uniform> uniforms;
};

struct GlShader : Names {
    // Held by pointer, so that the reference from ProgramFor stays valid when the vector grows.
    std::vector<std::unique_ptr<Program>> programs;
    ~GlShader() {
        if (!IsCurrent()) return;
        // Variants that failed have the name 0, which glDeleteProgram ignores.
        for (auto& program : programs) glDeleteProgram(program->name);
    }
};

/// The renderer's copy, renewed when it stems from an earlier context.
template <class T>
T& CopyOf(DeviceCopy& copy) {
    // Make drops the foreign copy, whose destructor sees that its context is gone and leaves the
    // driver alone. The new one starts without names and with version 0.
    T* own = copy.Get<T>();
    return own && own->context == contextNumber ? *own : copy.Make<T>();
}

// Where the buffer with FrameValues is bound. ListUniforms ties the "Frame" block of each program
// to it, so one SetFrame reaches them all.
constexpr int frameBinding = 0;
constexpr int enoughToBegin = 60000;  ///< indices; a race has some 200,000

GLenum BlendOf(BlendFactor factor) {
    switch (factor) {
        case BlendFactor::Zero: return GL_ZERO;
        case BlendFactor::DestinationColor: return GL_DST_COLOR;
        case BlendFactor::SourceColor: return GL_SRC_COLOR;
        case BlendFactor::SourceAlpha: return GL_SRC_ALPHA;
        case BlendFactor::OneMinusSourceColor: return GL_ONE_MINUS_SRC_COLOR;
        case BlendFactor::OneMinusSourceAlpha: return GL_ONE_MINUS_SRC_ALPHA;
        // BlendFactor::One has no case of its own and ends here, as would a factor added to the
        // enum without a line above.
        default: return GL_ONE;
    }
}

// Its fields mirror the context, and the driver is asked only for changes. New code that alters a
// binding, a mask, blending or the scissor has to update the matching field too, or a later call
// is skipped as needless.
class GlDevice final : public Device {
public:
    GlDevice();
    ~GlDevice() override;
    bool Compiles(const Shader& shader) override;
    void SetTarget(const DrawTarget& target) override;
    void Clear(std::optional<Color> color, bool clearsDepth) override;
    void SetFrame(const FrameValues& values) override;
    void SetShared(int property, const Texture* texture, bool isDepth) override;
    void Draw(const DrawCall& call) override;
    void CopyDepth(const RenderTexture* from, const RenderTexture& to) override;
    bool CopiesScreenDepth() override;
    std::vector<Color32> Read(const RenderTexture* target, int width, int height) override;
    // Dropping the copy deletes its textures and framebuffer through ~GlTexture; TargetOf makes
    // new ones when the target is next used.
    void Free(const RenderTexture& target) override { target.copy.data.reset(); }
    std::string Name() const override { return reinterpret_cast<const char*>(glGetString(GL_RENDERER)); }

private:
    // `kind` is kept so that a cube map isn't bound for a flat sampler of the same name, or the
    // reverse.
    struct Shared {
        int property;
        GLuint name;
        GLenum kind;
    };

    Program& ProgramFor(const Shader& shader, int pass, uint32_t keywords, uint32_t flags);
    void Compile(Program& program, const Shader& shader);
    void ListUniforms(Program& program, const Shader& shader);
    GlTexture& Upload(const Texture& texture);
    void UploadPixels(const Texture& texture, GlTexture& to);
    GlTexture& TargetOf(const RenderTexture& target);
    GlMesh& Upload(Mesh& mesh);
    GlMesh& Upload(DrawList& list);
    void ApplyState(const DrawCall& call);
    void ApplyStencil(const StencilUse* use);
    void ApplyUniforms(Program& program, const DrawCall& call);
    void PlaceObject(Program& program, const Matrix4& toWorld);
    void SetValue(Uniform& uniform, const float* value);
    void BindTexture(int unit, GLenum kind, GLuint name);
    void BindForUpload(GLenum kind, GLuint name);
    void ActivateUnit(int unit);
    void UseArray(GLuint array);

    // `emptyArray` serves draws without vertex data, since a core context needs some array bound
    // even then. `mixedTarget` joins the colour of one target with the depth of another.
    GLuint frameBuffer = 0, emptyArray = 0, mixedTarget = 0;
    GLuint usedProgram = 0, boundFrame = 0;
    int activeUnit = -1;
    std::vector<Shared> shared;
    Rect viewport;
    // what the context has now
    DrawState state;
    // They start as a fresh context and the constructor leave things: clockwise front faces, no
    // stencil test, no scissor, and 15 for all four colour channels.
    bool isMirrored = false, hasStencil = false, hasClip = false;
    int colorMask = 15;
    int waitingIndices = 0;  ///< named since the driver was last asked to begin
    std::optional<bool> copiesScreenDepth;
};

GlDevice::GlDevice() {
    // Raised before anything is made, so that what is left of an earlier context counts as foreign
    // from here on.
    ++contextNumber;
    isContextOpen = true;
    // The slots outlive a device and may still hold names of the last context.
    std::fill(std::begin(boundTextures), std::end(boundTextures), 0u);
    boundArray = 0;
    glGenBuffers(1, &frameBuffer);
    glBindBuffer(GL_UNIFORM_BUFFER, frameBuffer);
    // Only reserves the room; SetFrame fills it.
    glBufferData(GL_UNIFORM_BUFFER, sizeof(FrameValues), nullptr, GL_DYNAMIC_DRAW);
    glBindBufferBase(GL_UNIFORM_BUFFER, frameBinding, frameBuffer);
    glGenVertexArrays(1, &emptyArray);
    glGenFramebuffers(1, &mixedTarget);
    // for meshes without these lists
    glVertexAttrib3f(1, 0, 1, 0);
    // Places 1, 2 and 5 are normals, colours and tangents, as in Upload. A vertex without these
    // lists points up, is white and has its tangent along x.
    glVertexAttrib4f(2, 1, 1, 1, 1);
    glVertexAttrib4f(5, 1, 0, 0, -1);
    glEnable(GL_DEPTH_TEST);
    // Equal depth passes, so that a further pass over the same triangles isn't rejected by what
    // the first one wrote.
    glDepthFunc(GL_LEQUAL);
    glEnable(GL_CULL_FACE);
    // The reverse of OpenGL's default; ApplyState turns it round for mirrored objects.
    glFrontFace(GL_CW);
    glPixelStorei(GL_PACK_ALIGNMENT, 4);
}

// Owners of copies may live longer than the device. With the flag down, their destructors make no
// calls without a context.
GlDevice::~GlDevice() {
    isContextOpen = false;  // everything goes with the context
}

// --- programs -------------------------------------------------------------------------------------------------------

bool GlDevice::Compiles(const Shader& shader) {
    // Tries each pass in its plain form, without keywords or flags, and stops at the first
    // failure. The programs stay with the shader, so a later draw in that form finds them ready. A
    // shader without passes counts as compiling.
    for (int pass = 0; pass < shader.PassCount(); ++pass)
        if (!ProgramFor(shader, pass, 0, 0).name) return false;
    return true;
}

Program& GlDevice::ProgramFor(const Shader& shader, int pass, uint32_t keywords, uint32_t flags) {
    GlShader& copy = CopyOf<GlShader>(shader.copy);
    // Mirroring only changes which winding counts as front, so a mirrored object shares the
    // program of the others: flags of 10 (8 + 2) look for 2.
    flags &= ~uint32_t(drawsMirrored);
    for (auto& program : copy.programs)
        if (program->pass == pass && program->keywords == keywords && program->flags == flags) return *program;
    // Listed before it is compiled. A failed variant stays in the list with the name 0, so it is
    // reported once and not tried again for each draw.
    Program& program = *copy.programs.emplace_back(std::make_unique<Program>());
    program.pass = pass, program.keywords = keywords, program.flags = flags;
    Compile(program, shader);
    return program;
}

// The driver reads the pieces as one text; null for the lengths means that each ends with its
// zero. Returns 0 after logging a failure, and no shader object is left behind then.
GLuint CompilePart(GLenum kind, const std::vector<const char*>& pieces, const std::string& what) {
    GLuint part = glCreateShader(kind);
    glShaderSource(part, GLsizei(pieces.size()), pieces.data(), nullptr);
    glCompileShader(part);
    GLint isFine = 0;
    glGetShaderiv(part, GL_COMPILE_STATUS, &isFine);
    if (isFine) return part;
    char message[2000] = "";
    glGetShaderInfoLog(part, sizeof message, nullptr, message);
    Log::Error("shader \"" + what + "\" does not compile:\n" + message);
    glDeleteShader(part);
    return 0;
}

void GlDevice::Compile(Program& program, const Shader& shader) {
    std::string defines;
    // Bit i stands for keyword i of the shader: with the keywords A, B, C and a mask of 5, A and C
    // are defined.
    for (size_t i = 0; i < shader.keywords.size(); ++i)
        if (program.keywords >> i & 1) defines += "#define " + shader.keywords[i] + " 1\n";
    if (program.flags & drawsFullScreen) defines += "#define FULL_SCREEN 1\n";
    if (program.flags & drawsWithShadows) defines += "#define SHADOWS 1\n";
    if (program.flags & drawsWithSoftShadows) defines += "#define SOFT_SHADOWS 1\n";
    const Shader::Pass& pass = shader.passes[size_t(program.pass)];
    const char* vertexBody = pass.vertex.empty() ? "void main() { Place(); }\n" : pass.vertex.c_str();
    GLuint vertex = CompilePart(GL_VERTEX_SHADER,
                                {"#version 330 core\n#define VERTEX 1\n#define VARYING out\n", defines.c_str(),
                                 shaderPrelude, "#line 1\n", shader.common.c_str(), vertexBody},
                                shader.name);
    // The same prelude and common text again, with VARYING now `in`: one declaration serves as
    // output of the vertex part and input of this one.
    GLuint fragment = CompilePart(GL_FRAGMENT_SHADER,
                                  {"#version 330 core\n#define VARYING in\n", defines.c_str(), shaderPrelude,
                                   "#line 1\n", shader.common.c_str(), pass.fragment.c_str()},
                                  shader.name);
    // One of the two may be 0 here, which glDeleteShader ignores. The program keeps the name 0,
    // the sign of failure for Draw and Compiles.
    if (!vertex || !fragment) {
        glDeleteShader(vertex);
        glDeleteShader(fragment);
        return;
    }
    GLuint name = glCreateProgram();
    glAttachShader(name, vertex);
    glAttachShader(name, fragment);
    glLinkProgram(name);
    // Attached shaders live on until their program is deleted, so nobody has to remember them
    // after this.
    glDeleteShader(vertex);
    glDeleteShader(fragment);
    GLint isFine = 0;
    glGetProgramiv(name, GL_LINK_STATUS, &isFine);
    if (!isFine) {
        char message[2000] = "";
        glGetProgramInfoLog(name, sizeof message, nullptr, message);
        Log::Error("shader \"" + shader.name + "\" does not link:\n" + message);
        glDeleteProgram(name);
        return;
    }
    program.name = name;
    ListUniforms(program, shader);
}

void GlDevice::ListUniforms(Program& program, const Shader& shader) {
    GLuint block = glGetUniformBlockIndex(program.name, "Frame");
    // A program that reads none of the frame's values has no such block.
    if (block != GL_INVALID_INDEX) glUniformBlockBinding(program.name, block, frameBinding);
    GLint count = 0;
    glGetProgramiv(program.name, GL_ACTIVE_UNIFORMS, &count);
    // glUniform1i below writes to the program in use, so this one has to be current; `usedProgram`
    // follows, or Draw would skip a switch it needs.
    glUseProgram(program.name);
    usedProgram = program.name;
    int unit = 0;
    for (GLint i = 0; i < count; ++i) {
        char name[200];
        GLint size = 0;
        GLenum type = 0;
        glGetActiveUniform(program.name, GLuint(i), sizeof name, nullptr, &size, &type, name);
        GLint place = glGetUniformLocation(program.name, name);
        if (place < 0) continue;  // part of the block
        std::string_view called = name;
        // These three change from object to object and are set by PlaceObject and Draw, so they
        // stay out of the list that ApplyUniforms fills from the material.
        if (called == "objectToWorld") program.toWorld = place;
        else if (called == "normalToWorld") program.normalToWorld = place;
        else if (called == "lightMapPlace") program.lightMapPlace = place;
        else {
            Uniform uniform{.place = place, .type = type, .id = PropertyId(called)};
            for (const Shader::Property& property : shader.properties)
                if (property.id == uniform.id) uniform.standard = &property;
            if (type == GL_SAMPLER_2D || type == GL_SAMPLER_CUBE || type == GL_SAMPLER_2D_SHADOW) {
                // Samplers get their units in turn and keep them, so the program is told only
                // once; later draws just change what is bound there.
                uniform.unit = unit++ % uploadUnit;
                glUniform1i(place, uniform.unit);
            }
            program.uniforms.push_back(uniform);
        }
    }
}

// --- textures and targets -------------------------------------------------------------------------------------------

void GlDevice::ActivateUnit(int unit) {
    if (activeUnit == unit) return;
    glActiveTexture(GL_TEXTURE0 + GLenum(unit));
    activeUnit = unit;
}

// Comparing names is enough, as a texture's name belongs to one kind. The test comes before
// ActivateUnit, so that a texture already in place doesn't cost a change of unit either.
void GlDevice::BindTexture(int unit, GLenum kind, GLuint name) {
    if (boundTextures[unit] == name) return;
    ActivateUnit(unit);
    glBindTexture(kind, name);
    boundTextures[unit] = name;
}

// Uploads go through a unit that no sampler uses, so they can happen between the bindings of a
// draw without making `boundTextures` wrong.
void GlDevice::BindForUpload(GLenum kind, GLuint name) {
    ActivateUnit(uploadUnit);
    glBindTexture(kind, name);
}

GlTexture& GlDevice::Upload(const Texture& texture) {
    // The pixels of a target are in the driver already; only its smaller levels can be out of
    // date.
    if (texture.IsTarget()) {
        GlTexture& target = TargetOf(static_cast<const RenderTexture&>(texture));
        if (target.needsMipMaps && texture.hasMipMaps) {
            BindForUpload(GL_TEXTURE_2D, target.name);
            glGenerateMipmap(GL_TEXTURE_2D);
        }
        target.needsMipMaps = false;
        return target;
    }
    GlTexture& copy = CopyOf<GlTexture>(texture.copy);
    if (copy.version != texture.Version()) UploadPixels(texture, copy);
    // Packs the wishes into small numbers to compare: smooth with mip maps gives 1 * 2 + 1 = 3,
    // smooth without gives 2. Cube maps are clamped whatever `isRepeated` says.
    int wrap = texture.isRepeated && !texture.IsCube(), filter = texture.isSmooth * 2 + texture.hasMipMaps;
    if (copy.wrap == wrap && copy.filter == filter) return copy;
    copy.wrap = wrap, copy.filter = filter;
    BindForUpload(copy.kind, copy.name);
    GLint edge = wrap ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTexParameteri(copy.kind, GL_TEXTURE_WRAP_S, edge);
    glTexParameteri(copy.kind, GL_TEXTURE_WRAP_T, edge);
    glTexParameteri(copy.kind, GL_TEXTURE_MAG_FILTER, texture.isSmooth ? GL_LINEAR : GL_NEAREST);
    glTexParameteri(copy.kind, GL_TEXTURE_MIN_FILTER,
                    !texture.isSmooth    ? GL_NEAREST
                    : texture.hasMipMaps ? GL_LINEAR_MIPMAP_LINEAR
                                         : GL_LINEAR);
    return copy;
}

void GlDevice::UploadPixels(const Texture& texture, GlTexture& to) {
    // A texture without pixels is sent as one pixel of Color32's default value. There are six
    // because a cube map reads one for each side.
    static const std::vector<Color32> nothing(6);
    const Color32* pixels = texture.Pixels().empty() ? nothing.data() : texture.Pixels().data();
    int width = texture.Pixels().empty() ? 1 : texture.Width(),
        height = texture.Pixels().empty() ? 1 : texture.Height();
    GLenum kind = texture.IsCube() ? GL_TEXTURE_CUBE_MAP : GL_TEXTURE_2D;
    // OpenGL ties a name to the kind it was first bound as, so a change between flat and cube
    // needs a new one. `wrap` goes back to -1 to make Upload set the sampling again.
    if (to.name && to.kind != kind) {
        for (GLuint& bound : boundTextures)
            if (bound == to.name) bound = 0;
        glDeleteTextures(1, &to.name);
        to.name = 0, to.wrap = -1;
    }
    // A new size needs new storage; at the same size a flat texture sends only its changed rows.
    bool isNew = !to.name || to.width != width || to.height != height;
    if (!to.name) glGenTextures(1, &to.name);
    to.kind = kind;
    BindForUpload(kind, to.name);
    if (kind == GL_TEXTURE_CUBE_MAP) {
        std::vector<Color32> face(size_t(height) * height);
        // The sides lie next to each other, each as wide as the picture is high, and the picture's
        // last row is the upper one. At 24 by 4 pixels, the upper row of side 2 starts at pixel 3
        // * 24 + 2 * 4 = 80.
        for (int side = 0; side < 6; ++side) {
            for (int row = 0; row < height; ++row)  // faces start with their upper row
                std::copy_n(pixels + size_t(height - 1 - row) * width + size_t(side) * height, height,
                            &face[size_t(row) * height]);
            glTexImage2D(GL_TEXTURE_CUBE_MAP_POSITIVE_X + GLenum(side), 0, GL_RGBA8, height, height, 0, GL_RGBA,
                         GL_UNSIGNED_BYTE, face.data());
        }
    } else if (isNew) {
        glTexImage2D(kind, 0, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
    } else {
        // `dirty.end` is the row after the last changed one: with 2 and 5 three rows are sent,
        // read from pixel 2 * width on.
        glTexSubImage2D(kind, 0, 0, texture.dirty.first, width, texture.dirty.end - texture.dirty.first, GL_RGBA,
                        GL_UNSIGNED_BYTE, pixels + size_t(texture.dirty.first) * width);
    }
    // After the pixels, from which the smaller levels are computed.
    if (texture.hasMipMaps) glGenerateMipmap(kind);
    to.width = width, to.height = height;
    to.version = texture.Version();
    texture.dirty = {};
}

// Makes the textures and the framebuffer on first use and returns the same ones from then on.
// Size, format and depth bits are read only at that moment, so a change of them takes effect after
// Free.
GlTexture& GlDevice::TargetOf(const RenderTexture& target) {
    GlTexture& copy = CopyOf<GlTexture>(target.copy);
    if (copy.name) return copy;
    int width = target.Width(), height = target.Height();
    auto make = [&](GLuint& name, GLint inside, GLenum format, GLenum type, GLint filter) {
        glGenTextures(1, &name);
        BindForUpload(GL_TEXTURE_2D, name);
        glTexImage2D(GL_TEXTURE_2D, 0, inside, width, height, 0, format, type, nullptr);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER,
                        filter == GL_LINEAR && target.hasMipMaps ? GL_LINEAR_MIPMAP_LINEAR : filter);
    };
    // Half floats keep values above 1, which 8 bits would cut off. They are filtered smoothly
    // whatever `isSmooth` says.
    if (target.Format() == TargetFormat::HalfFloat) make(copy.name, GL_RGBA16F, GL_RGBA, GL_HALF_FLOAT, GL_LINEAR);
    else make(copy.name, GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE, target.isSmooth ? GL_LINEAR : GL_NEAREST);
    glGenFramebuffers(1, &copy.frame);
    glBindFramebuffer(GL_FRAMEBUFFER, copy.frame);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, copy.name, 0);
    if (target.DepthBits() > 0) {
        // A texture and not a renderbuffer, so that SetShared can offer it to shaders. Any number
        // of depth bits above 0 gives 24, with 8 of stencil beside them.
        make(copy.depth, GL_DEPTH24_STENCIL8, GL_DEPTH_STENCIL, GL_UNSIGNED_INT_24_8, GL_NEAREST);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_TEXTURE_2D, copy.depth, 0);
    }
    glClearColor(0, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT);
    glBindFramebuffer(GL_FRAMEBUFFER, boundFrame);  // one may be made while another is drawn into
    return copy;
}

void GlDevice::SetTarget(const DrawTarget& target) {
    GLuint frame = 0;
    if (target.color) {
        GlTexture& color = TargetOf(*target.color);
        color.needsMipMaps = true;
        frame = color.frame;
        // Borrowed depth would spoil the colour's own framebuffer, so the pair is put together in
        // `mixedTarget`, anew on each call.
        if (target.depth && target.depth != target.color) {
            frame = mixedTarget;
            GLuint depth = TargetOf(*target.depth).depth;
            glBindFramebuffer(GL_FRAMEBUFFER, frame);
            glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, color.name, 0);
            glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_TEXTURE_2D, depth, 0);
        }
    }
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    // TargetOf may bind another framebuffer while a draw is being prepared, and puts this one
    // back.
    boundFrame = frame;
    viewport = target.viewport;
    glViewport(GLint(viewport.x), GLint(viewport.y), GLsizei(viewport.width), GLsizei(viewport.height));
}

void GlDevice::Clear(std::optional<Color> color, bool clearsDepth) {
    GLbitfield what = 0;
    if (color) {
        glClearColor(color->r, color->g, color->b, color->a);
        what |= GL_COLOR_BUFFER_BIT;
        // Clearing obeys the colour mask, so one left by a draw with a stencil is lifted first.
        if (colorMask != 15) glColorMask(true, true, true, true), colorMask = 15;
    }
    if (clearsDepth) {
        what |= GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT;
        // Likewise, a draw that wrote no depth may have left the mask closed, and the old depth
        // would stay.
        if (!state.writesDepth) glDepthMask(true), state.writesDepth = true;
        // No field follows this mask, because ApplyStencil sets it again whenever the test is on.
        glStencilMask(255);
    }
    // Clearing ignores the viewport; only the scissor holds it back.
    glEnable(GL_SCISSOR_TEST);
    glScissor(GLint(viewport.x), GLint(viewport.y), GLsizei(viewport.width), GLsizei(viewport.height));
    glClear(what);
    glDisable(GL_SCISSOR_TEST);
    // The scissor is off now, so a following draw with a clip has to switch it on again even if
    // the one before had a clip too.
    hasClip = false;
}

void GlDevice::CopyDepth(const RenderTexture* from, const RenderTexture& to) {
    GLuint target = TargetOf(to).frame, source = from ? TargetOf(*from).frame : 0;
    glBindFramebuffer(GL_READ_FRAMEBUFFER, source);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, target);
    // One to one from the lower left corner, in the size of `to`. Depth may only be copied with
    // GL_NEAREST.
    glBlitFramebuffer(0, 0, to.Width(), to.Height(), 0, 0, to.Width(), to.Height(), GL_DEPTH_BUFFER_BIT, GL_NEAREST);
    // Binds the source for reading and drawing alike, so that drawing goes on where the depth came
    // from.
    glBindFramebuffer(GL_FRAMEBUFFER, source);
    boundFrame = source;
}

bool GlDevice::CopiesScreenDepth() {
    if (copiesScreenDepth) return *copiesScreenDepth;
    // Errors from earlier calls have to go first, or one of them would be taken for the result of
    // the copy.
    while (glGetError() != GL_NO_ERROR) {
    }
    // A single pixel shows whether the window's depth format can be copied to ours. The target
    // lasts for this statement only. The window is left bound, so on the first call a target has
    // to be set again before drawing.
    CopyDepth(nullptr, RenderTexture(1, 1, 24));
    copiesScreenDepth = glGetError() == GL_NO_ERROR;
    return *copiesScreenDepth;
}

std::vector<Color32> GlDevice::Read(const RenderTexture* target, int width, int height) {
    // Rows come from the bottom up, as OpenGL delivers them. What was read stays bound as the
    // target.
    std::vector<Color32> pixels(size_t(width) * height);
    boundFrame = target ? TargetOf(*target).frame : 0;
    glBindFramebuffer(GL_FRAMEBUFFER, boundFrame);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    // The alpha of a window says nothing about the picture, so it is made opaque.
    if (!target)
        for (Color32& pixel : pixels) pixel.a = 255;
    return pixels;
}

void GlDevice::SetShared(int property, const Texture* texture, bool isDepth) {
    // Each property has at most one entry; a null texture just removes it.
    std::erase_if(shared, [&](const Shared& entry) { return entry.property == property; });
    if (!texture) return;
    if (!isDepth) {
        // Only the name and kind are noted, and ApplyUniforms binds them without looking at the
        // texture again. Pixels changed later need another SetShared.
        GlTexture& copy = Upload(*texture);
        shared.push_back({property, copy.name, copy.kind});
        return;
    }
    GlTexture& copy = TargetOf(static_cast<const RenderTexture&>(*texture));
    static const int shadowMap = PropertyId("_ShadowMap");
    // The shadow map is read through a comparing sampler: it returns 1 where the depth asked for
    // is at most the stored one, and GL_LINEAR lets neighbouring answers blend. Other depth
    // textures are read as plain numbers.
    if (property == shadowMap) {
        BindForUpload(GL_TEXTURE_2D, copy.depth);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    }
    shared.push_back({property, copy.depth, GL_TEXTURE_2D});
}

// --- geometry -------------------------------------------------------------------------------------------------------

void GlDevice::UseArray(GLuint array) {
    if (boundArray == array) return;
    glBindVertexArray(array);
    boundArray = array;
}

GlMesh& GlDevice::Upload(Mesh& mesh) {
    GlMesh& copy = CopyOf<GlMesh>(mesh.copy);
    if (copy.version == mesh.Version()) return copy;
    copy.Make();
    copy.version = mesh.Version();
    // Has to come before the index buffer is bound: that binding belongs to the vertex array and
    // would otherwise change another mesh.
    UseArray(copy.array);

    struct List {
        GLuint place;
        GLint numbers;
        GLenum type;
        const void* from;
        size_t count, size;
    };
    // `place` is the attribute's number in the shaders. The size of each entry is a multiple of 4,
    // which the copying below relies on.
    const List lists[] = {
        {0, 3, GL_FLOAT, mesh.positions.data(), mesh.positions.size(), sizeof(Vector3)},
        {1, 3, GL_FLOAT, mesh.normals.data(), mesh.normals.size(), sizeof(Vector3)},
        {2, 4, GL_UNSIGNED_BYTE, mesh.colors.data(), mesh.colors.size(), sizeof(Color32)},
        {3, 2, GL_FLOAT, mesh.uvs.data(), mesh.uvs.size(), sizeof(Vector2)},
        {4, 2, GL_FLOAT, mesh.uvs2.data(), mesh.uvs2.size(), sizeof(Vector2)},
        {5, 4, GL_FLOAT, mesh.tangents.data(), mesh.tangents.size(), sizeof(Vector4)},
    };
    // Vertex by vertex: a driver without a graphics card compiles a shader anew for each mesh whose lists lie elsewhere.
    size_t count = mesh.positions.size(), stride = 0, at = 0;
    // A list takes part if it has an entry for each vertex; otherwise the attribute's fixed value
    // is used, such as those from the constructor.
    auto isWhole = [&](const List& list) {
        return count && list.count >= count;
    };  // a shorter one would be read past its end
    // With positions, normals and uvs a vertex takes 12 + 12 + 8 = 32 bytes, and its uvs start at
    // byte 24.
    for (const List& list : lists) stride += isWhole(list) ? list.size : 0;
    // Static so that its memory serves one mesh after another.
    static std::vector<char> vertices;
    vertices.resize(count * stride);
    for (const List& list : lists) {
        if (!isWhole(list)) {
            // An earlier version of the mesh may have switched it on in this array.
            glDisableVertexAttribArray(list.place);
            continue;
        }
        const char* from = static_cast<const char*>(list.from);
        char* to = vertices.data() + at;
        // The source moves on by one entry, the goal by a whole vertex.
        for (size_t i = 0; i < count; ++i, from += list.size, to += stride)
            for (size_t word = 0; word < list.size; word += 4) std::memcpy(to + word, from + word, 4);
        glEnableVertexAttribArray(list.place);
        at += list.size;
    }
    glBindBuffer(GL_ARRAY_BUFFER, copy.vertices);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(vertices.size()), vertices.data(), GL_DYNAMIC_DRAW);
    // The same walk as above, now telling the driver where each list begins; both have to skip the
    // same lists and take the same steps.
    at = 0;
    for (const List& list : lists) {
        if (!isWhole(list)) continue;
        // Bytes are scaled to the range from 0 to 1, so a colour of 255 arrives as 1.
        glVertexAttribPointer(list.place, list.numbers, list.type, list.type == GL_UNSIGNED_BYTE, GLsizei(stride),
                              reinterpret_cast<void*>(at));
        at += list.size;
    }

    copy.parts.clear();
    size_t indexCount = 0;
    for (auto& part : mesh.triangles) indexCount += part.size();
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, copy.indices);
    // Room for all parts at once, each then written at its own offset.
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indexCount * sizeof(uint32_t)), nullptr, GL_DYNAMIC_DRAW);
    size_t start = 0;
    for (auto& part : mesh.triangles) {
        // An index beyond the last vertex would make the driver read outside the buffer. Such a
        // part keeps its entry, so that the numbers of the parts after it still fit, but with a
        // count of 0, which Draw skips.
        bool isSound =
            std::all_of(part.begin(), part.end(), [&](uint32_t index) { return index < mesh.positions.size(); });
        if (!isSound) Log::Error("mesh \"" + mesh.name + "\" names vertices that it does not have");
        glBufferSubData(GL_ELEMENT_ARRAY_BUFFER, GLintptr(start), GLsizeiptr(part.size() * sizeof(uint32_t)),
                        part.data());
        // Starts are in bytes: after a part of 6 indices the next begins at 24.
        copy.parts.push_back({start, isSound ? GLsizei(part.size()) : 0});
        start += part.size() * sizeof(uint32_t);
    }
    return copy;
}

GlMesh& GlDevice::Upload(DrawList& list) {
    GlMesh& copy = CopyOf<GlMesh>(list.copy);
    if (copy.version == list.Version()) return copy;
    copy.Make();
    copy.version = list.Version();
    UseArray(copy.array);
    // DrawVertex already holds its values side by side, so they go over in one piece, without the
    // rearranging that a mesh needs.
    glBindBuffer(GL_ARRAY_BUFFER, copy.vertices);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(list.vertices.size() * sizeof(DrawVertex)), list.vertices.data(),
                 GL_DYNAMIC_DRAW);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, copy.indices);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(list.indices.size() * sizeof(uint32_t)), list.indices.data(),
                 GL_DYNAMIC_DRAW);
    auto point = [](GLuint place, GLint numbers, GLenum type, size_t at) {
        glEnableVertexAttribArray(place);
        glVertexAttribPointer(place, numbers, type, type == GL_UNSIGNED_BYTE, sizeof(DrawVertex),
                              reinterpret_cast<void*>(at));
    };
    // The same places as in a mesh, so that one program can draw both. Normals and tangents are
    // missing and take the fixed values.
    point(0, 3, GL_FLOAT, offsetof(DrawVertex, position));
    point(2, 4, GL_UNSIGNED_BYTE, offsetof(DrawVertex, color));
    point(3, 2, GL_FLOAT, offsetof(DrawVertex, uv));
    point(4, 2, GL_FLOAT, offsetof(DrawVertex, uv2));
    return copy;
}

// --- drawing --------------------------------------------------------------------------------------------------------

void GlDevice::SetFrame(const FrameValues& values) {
    // The struct goes over byte by byte, so a field added to it must be added to the "Frame" block
    // at the same position. Draws named earlier keep the values they were given.
    glBindBuffer(GL_UNIFORM_BUFFER, frameBuffer);
    glBufferData(GL_UNIFORM_BUFFER, sizeof values, &values, GL_DYNAMIC_DRAW);
}

void GlDevice::ApplyState(const DrawCall& call) {
    const DrawState& wanted = call.state;
    if (wanted.source != state.source || wanted.destination != state.destination) {
        // The source times one plus the target times zero is plain overwriting, which needs no
        // blending.
        bool blends = wanted.source != BlendFactor::One || wanted.destination != BlendFactor::Zero;
        if (blends) glEnable(GL_BLEND);
        else glDisable(GL_BLEND);
        // Alpha adds up to how much of the target is covered, so that a texture drawn into can be shown over others.
        GLenum alphaSource = wanted.source == BlendFactor::SourceAlpha ? GL_ONE : BlendOf(wanted.source);
        // Drawing an alpha of 0.5 over 0.5 with the usual factors gives 0.5 * 1 + 0.5 * 0.5 =
        // 0.75; with SourceAlpha for alpha too it would be 0.25 + 0.25 = 0.5.
        glBlendFuncSeparate(BlendOf(wanted.source), BlendOf(wanted.destination), alphaSource,
                            BlendOf(wanted.destination));
    }
    if (wanted.writesDepth != state.writesDepth) glDepthMask(wanted.writesDepth);
    if (wanted.testsDepth != state.testsDepth) (wanted.testsDepth ? glEnable : glDisable)(GL_DEPTH_TEST);
    if (wanted.cull != state.cull) {
        (wanted.cull == CullMode::None ? glDisable : glEnable)(GL_CULL_FACE);
        if (wanted.cull != CullMode::None) glCullFace(wanted.cull == CullMode::Front ? GL_FRONT : GL_BACK);
    }
    if (wanted.depthOffset != state.depthOffset) {
        (wanted.depthOffset != 0 ? glEnable : glDisable)(GL_POLYGON_OFFSET_FILL);
        // Negated, so a positive offset brings the surface nearer to the camera and over another
        // in the same plane.
        glPolygonOffset(-wanted.depthOffset, -wanted.depthOffset);
    }
    // Only after the comparisons above, which need the old values.
    state = wanted;
    bool mirrored = call.flags & drawsMirrored;
    // A negative scale along one axis reverses the winding of the triangles; without this the
    // wrong side would be culled.
    if (mirrored != isMirrored) glFrontFace(mirrored ? GL_CCW : GL_CW), isMirrored = mirrored;
    bool wantsClip = call.clip.width > 0 && call.clip.height > 0;
    // Set for each draw with a clip, since only on and off are remembered, not the rectangle.
    if (wantsClip)
        glScissor(GLint(call.clip.x), GLint(call.clip.y), GLsizei(call.clip.width), GLsizei(call.clip.height));
    if (wantsClip != hasClip) (wantsClip ? glEnable : glDisable)(GL_SCISSOR_TEST), hasClip = wantsClip;
    ApplyStencil(call.stencil);
}

void GlDevice::ApplyStencil(const StencilUse* use) {
    int mask = use ? use->colorMask : 15;
    if (mask != colorMask) {
        // Red is bit 8 and alpha bit 1: a mask of 14 writes the colour and leaves alpha alone.
        glColorMask(mask & 8 ? 1 : 0, mask & 4 ? 1 : 0, mask & 2 ? 1 : 0, mask & 1);
        colorMask = mask;
    }
    // Passing always and keeping the stored value has no effect, so the test can stay off.
    bool isNeeded = use && !(use->compare == StencilCompare::Always && use->operation == StencilOperation::Keep);
    if (isNeeded != hasStencil) (isNeeded ? glEnable : glDisable)(GL_STENCIL_TEST), hasStencil = isNeeded;
    if (!isNeeded) return;
    GLenum compare = use->compare == StencilCompare::Equal      ? GL_EQUAL
                     : use->compare == StencilCompare::NotEqual ? GL_NOTEQUAL
                     : use->compare == StencilCompare::Less     ? GL_LESS
                                                                : GL_ALWAYS;
    GLenum operation = use->operation == StencilOperation::Replace ? GL_REPLACE
                       : use->operation == StencilOperation::Zero  ? GL_ZERO
                                                                   : GL_KEEP;
    // Both sides are cut to `readMask` before they are compared: an id of 3 with a mask of 1
    // equals a stored 5. With Less, the id has to be below the stored value.
    glStencilFunc(compare, use->id, GLuint(use->readMask));
    // The stencil changes only where both the stencil and the depth test pass.
    glStencilOp(GL_KEEP, GL_KEEP, operation);
    glStencilMask(GLuint(use->writeMask));
}

void GlDevice::SetValue(Uniform& uniform, const float* value) {
    int count = uniform.type == GL_FLOAT_MAT4   ? 16
                : uniform.type == GL_FLOAT_VEC4 ? 4
                : uniform.type == GL_FLOAT_VEC3 ? 3
                : uniform.type == GL_FLOAT_VEC2 ? 2
                                                : 1;
    size_t size = size_t(count) * sizeof(float);
    // Compares just as many numbers as the type has; what follows them in a Vector4 doesn't count.
    if (uniform.isSet && !std::memcmp(uniform.last, value, size)) return;
    std::memcpy(uniform.last, value, size);
    uniform.isSet = true;
    switch (uniform.type) {
        case GL_FLOAT: glUniform1f(uniform.place, value[0]); break;
        case GL_FLOAT_VEC2: glUniform2fv(uniform.place, 1, value); break;
        case GL_FLOAT_VEC3: glUniform3fv(uniform.place, 1, value); break;
        case GL_FLOAT_VEC4: glUniform4fv(uniform.place, 1, value); break;
        case GL_FLOAT_MAT4: glUniformMatrix4fv(uniform.place, 1, false, value); break;
        // Whole numbers and switches arrive as floats and lose their fraction: 2.7 becomes 2.
        default: glUniform1i(uniform.place, GLint(value[0])); break;
    }
}

void GlDevice::ApplyUniforms(Program& program, const DrawCall& call) {
    static const int mainTexture = PropertyId("_MainTex"), textureScale = PropertyId("_MainTex_ST"),
                     lightMap = PropertyId("_LightMap");
    static const Vector4 wholeTexture{1, 1, 0, 0};
    // Goes by what the program asks for, so entries of the material that this shader doesn't use
    // are passed over.
    for (Uniform& uniform : program.uniforms) {
        const Material::Entry* entry = call.material ? call.material->Find(uniform.id) : nullptr;
        if (uniform.unit < 0) {
            static const Matrix4 identity;
            static const Vector4 nothing;
            // The material's entry comes first, then the shader's declared value, then the whole
            // texture for "_MainTex_ST", and zeros last. A matrix comes from the material or is
            // the identity.
            const float* value = uniform.type == GL_FLOAT_MAT4
                                     ? (entry && entry->matrix ? entry->matrix->m : identity.m)
                                 : entry                      ? &entry->value.x
                                 : uniform.standard           ? &uniform.standard->value.x
                                 : uniform.id == textureScale ? &wholeTexture.x
                                                              : &nothing.x;
            SetValue(uniform, value);
            continue;
        }
        const Texture* texture = entry ? entry->texture.get() : nullptr;
        // The draw's own textures win over the material's, so objects that share a material can
        // still show different pictures.
        if (call.mainTexture && uniform.id == mainTexture) texture = call.mainTexture;
        if (call.lightMap && uniform.id == lightMap) texture = call.lightMap;
        // A shadow sampler reads a flat texture too, so everything but a cube sampler counts as
        // flat.
        GLenum kind = uniform.type == GL_SAMPLER_CUBE ? GL_TEXTURE_CUBE_MAP : GL_TEXTURE_2D;
        if (!texture) {
            auto common =
                std::find_if(shared.begin(), shared.end(), [&](const Shared& s) { return s.property == uniform.id; });
            // Shared textures step in only where neither the draw nor the material has one, and
            // only if the kind fits.
            if (common != shared.end() && common->kind == kind) {
                BindTexture(uniform.unit, kind, common->name);
                continue;
            }
        }
        // Also replaces a flat texture given to a cube sampler and the reverse, since a sampler
        // can only read its own kind.
        if (!texture || texture->IsCube() != (kind == GL_TEXTURE_CUBE_MAP))
            texture = StockTexture(kind == GL_TEXTURE_CUBE_MAP ? "sky"
                                   : uniform.standard          ? uniform.standard->texture
                                                               : "white")
                          .get();
        GLuint name = Upload(*texture).name;
        BindTexture(uniform.unit, kind, name);
    }
}

void GlDevice::PlaceObject(Program& program, const Matrix4& toWorld) {
    if (program.lastToWorld && !std::memcmp(program.lastToWorld->m, toWorld.m, sizeof toWorld.m)) return;
    program.lastToWorld = toWorld;
    if (program.toWorld >= 0) glUniformMatrix4fv(program.toWorld, 1, false, toWorld.m);
    // Spares the inverse for shaders that don't use normals.
    if (program.normalToWorld < 0) return;
    // Scales that differ along the axes would bend the normals; the inverse, transposed, keeps them upright.
    Matrix4 normals = toWorld.Inverse().Transposed();
    // Under a scale of (2, 1, 1) the normal (1, 1, 0) becomes (0.5, 1, 0), still at right angles
    // to the surface, whose direction (1, -1, 0) has become (2, -1, 0).
    glUniformMatrix4fv(program.normalToWorld, 1, false, normals.m);
}

void GlDevice::Draw(const DrawCall& call) {
    Program& program = ProgramFor(*call.shader, call.pass, call.keywords, call.flags);
    // Nothing is drawn with a failed program; its error was logged when it was built.
    if (!program.name) return;
    GlMesh* mesh = call.mesh ? &Upload(*call.mesh) : call.list ? &Upload(*call.list) : nullptr;
    // Uniforms go to the program in use, so the switch has to come before they are set.
    if (usedProgram != program.name) glUseProgram(program.name), usedProgram = program.name;
    ApplyState(call);
    ApplyUniforms(program, call);
    PlaceObject(program, call.toWorld);
    if (program.lightMapPlace >= 0) glUniform4fv(program.lightMapPlace, 1, &call.lightMapPlace.x);

    if (!mesh) {
        UseArray(emptyArray);
        // Three vertices with no lists behind them: the vertex shader has to find the corners by
        // itself.
        glDrawArrays(GL_TRIANGLES, 0, 3);
        return;
    }
    UseArray(mesh->array);
    // Both starts are bytes into the index buffer. A list counts in indices, so a firstIndex of 6
    // becomes 24; Upload has stored those of a mesh in bytes already.
    auto [start, count] = call.list ? std::pair{size_t(call.firstIndex) * sizeof(uint32_t), GLsizei(call.indexCount)}
                                    : mesh->parts[size_t(call.part)];
    if (count <= 0) return;
    glDrawElements(GL_TRIANGLES, count, GL_UNSIGNED_INT, reinterpret_cast<void*>(start));
    // A driver without a graphics card then fills these triangles while we name the next ones.
    waitingIndices += count;
    if (waitingIndices < enoughToBegin) return;
    // With calls of 25,000 indices each, the third brings the sum to 75,000 and sends them off,
    // and counting begins again at 0.
    glFlush();
    waitingIndices = 0;
}
}  // namespace

// The context must be current by now, since the constructor calls OpenGL at once.
std::unique_ptr<Device> MakeGlDevice() { return std::make_unique<GlDevice>(); }

}  // namespace engine
