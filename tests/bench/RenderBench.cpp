// Drawing against the same triangles in bare OpenGL calls, in one run and on one picture size.
#include <benchmark/benchmark.h>
#include <epoxy/gl.h>

#include <chrono>

#include "engine/scene/Time.h"
#include "tests/engine/RenderScene.h"

using namespace engine;

namespace {
constexpr int width = 960, height = 540, objectCount = 60;

double Milliseconds(std::chrono::steady_clock::time_point since) {
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - since).count();
}

/// 60 objects with 672 triangles each, spread in front of the camera.
struct ManyThings {
    ManyThings() {
        Engine::Start({.width = width, .height = height, .isHeadless = true, .isConstantStep = true, .seed = 1});
        Graphics::Quality().shadows = ShadowQuality::Off;
        scene_for_pictures::AddSun();
        camera = &scene_for_pictures::AddCamera({0, 6, -14}, {0, 1, 6});
        camera->targetTexture = std::make_shared<RenderTexture>(width, height, 24);
        scene_for_pictures::Add("Ground", MakeGround(400, 400), {0.5f, 0.6f, 0.4f, 1}, {});
        mesh = MakeSphere(0.9f, 15, 24);
        for (int i = 0; i < objectCount; ++i) {
            SceneObject& object =
                scene_for_pictures::Add("Thing", mesh, {0.8f, 0.5f, 0.3f, 1}, {i % 10 * 2.2f - 10, 1, i / 10 * 3.0f});
            places.push_back(object.Place().LocalToWorld());
        }
        Engine::RunFrame();
    }
    ~ManyThings() {
        camera = nullptr;
        Engine::Stop();
    }
    Ref<Camera> camera;
    std::shared_ptr<Mesh> mesh;
    std::vector<Matrix4> places;
};

/// What a program would do that only ever draws this scene: same light, same fog, same texture.
class BareScene {
public:
    explicit BareScene(const ManyThings& scene) : scene(scene) {
        program = glCreateProgram();
        Attach(GL_VERTEX_SHADER, R"(#version 330 core
            layout(location = 0) in vec3 position; layout(location = 1) in vec3 normal; layout(location = 2) in vec2 uvIn;
            uniform mat4 toWorld, toClip; out vec3 light; out vec2 uv; out float depth;
            void main() { vec4 world = toWorld * vec4(position, 1.0); vec3 n = normalize(mat3(toWorld) * normal);
                light = mix(vec3(0.4), vec3(0.6), n.y * 0.5 + 0.5) + vec3(1.0, 0.95, 0.85) * max(dot(n, vec3(0.45, 0.67, -0.58)), 0.0);
                gl_Position = toClip * world; uv = uvIn; depth = gl_Position.w; })");
        Attach(GL_FRAGMENT_SHADER, R"(#version 330 core
            in vec3 light; in vec2 uv; in float depth; uniform sampler2D picture; uniform vec4 tint; out vec4 color;
            void main() { color = vec4(mix(texture(picture, uv).rgb * tint.rgb * light, vec3(0.8, 0.88, 0.94), clamp((depth - 100.0) * 0.001, 0.0, 1.0)), 1.0); })");
        glLinkProgram(program);
        things = Upload(*scene.mesh), ground = Upload(*MakeGround(400, 400));
        glGenTextures(1, &white);
        glBindTexture(GL_TEXTURE_2D, white);
        std::vector<uint32_t> pixels(16, 0xffffffff);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, 4, 4, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
        glGenerateMipmap(GL_TEXTURE_2D);
        toClip = scene.camera->Projection() * scene.camera->WorldToCamera();
    }
    void Draw() {
        glUseProgram(program);
        glClearColor(0.5f, 0.7f, 0.9f, 1);
        glDepthMask(true);
        glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
        glBindTexture(GL_TEXTURE_2D, white);
        glUniformMatrix4fv(glGetUniformLocation(program, "toClip"), 1, false, toClip.m);
        glUniform4f(glGetUniformLocation(program, "tint"), 0.8f, 0.5f, 0.3f, 1);
        GLint toWorld = glGetUniformLocation(program, "toWorld");
        glBindVertexArray(things.array);
        for (const Matrix4& place : scene.places) {
            glUniformMatrix4fv(toWorld, 1, false, place.m);
            glDrawElements(GL_TRIANGLES, things.count, GL_UNSIGNED_INT, nullptr);
        }
        glBindVertexArray(ground.array);
        glUniformMatrix4fv(toWorld, 1, false, Matrix4().m);
        glDrawElements(GL_TRIANGLES, ground.count, GL_UNSIGNED_INT, nullptr);
    }

private:
    struct Part {
        GLuint array;
        GLsizei count;
    };

    void Attach(GLenum kind, const char* source) {
        GLuint part = glCreateShader(kind);
        glShaderSource(part, 1, &source, nullptr);
        glCompileShader(part);
        glAttachShader(program, part);
    }
    static Part Upload(const Mesh& mesh) {
        Part part{0, GLsizei(mesh.triangles[0].size())};
        glGenVertexArrays(1, &part.array);
        glBindVertexArray(part.array);
        GLuint buffers[4];
        glGenBuffers(4, buffers);
        auto list = [&](GLuint place, GLint numbers, size_t size, const void* from) {
            glBindBuffer(GL_ARRAY_BUFFER, buffers[place]);
            glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(size), from, GL_STATIC_DRAW);
            glEnableVertexAttribArray(place);
            glVertexAttribPointer(place, numbers, GL_FLOAT, false, 0, nullptr);
        };
        list(0, 3, mesh.positions.size() * sizeof(Vector3), mesh.positions.data());
        list(1, 3, mesh.normals.size() * sizeof(Vector3), mesh.normals.data());
        list(2, 2, mesh.uvs.size() * sizeof(Vector2), mesh.uvs.data());
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers[3]);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(mesh.triangles[0].size() * 4), mesh.triangles[0].data(),
                     GL_STATIC_DRAW);
        return part;
    }

    const ManyThings& scene;
    GLuint program = 0, white = 0;
    Part things{}, ground{};
    Matrix4 toClip;
};

/// Both draw into the same target, in turns, so that a busy machine slows both.
void DrawnSceneAgainstBareCalls(benchmark::State& state) {
    ManyThings scene;
    scene.camera->Render();
    BareScene bare(scene);
    double ours = 0, bareTime = 0;
    for (auto _ : state) {
        auto start = std::chrono::steady_clock::now();
        scene.camera->Render();
        glFinish();
        ours += Milliseconds(start);
        start = std::chrono::steady_clock::now();
        bare.Draw();
        glFinish();
        bareTime += Milliseconds(start);
    }
    state.counters["ms"] = ours / double(state.iterations());
    state.counters["bare ms"] = bareTime / double(state.iterations());
    state.counters["ratio"] = ours / bareTime;
}
BENCHMARK(DrawnSceneAgainstBareCalls)->Unit(benchmark::kMillisecond)->Iterations(200);

void EngineStartToFirstPicture(benchmark::State& state) {
    for (auto _ : state) {
        Engine::Start({.width = width, .height = height, .isHeadless = true, .isConstantStep = true, .seed = 1});
        scene_for_pictures::AddCamera({0, 2, 0}, {0, 2, 5});
        benchmark::DoNotOptimize(Graphics::DrawPicture(width, height));
        Engine::Stop();
    }
}
BENCHMARK(EngineStartToFirstPicture)->Unit(benchmark::kMillisecond)->Iterations(5);

/// Renderers and particles must cost nothing while nobody looks.
void FrameWithoutPicture(benchmark::State& state) {
    Engine::Start({.isHeadless = true, .isConstantStep = true, .seed = 1});
    scene_for_pictures::AddAll();
    for (auto _ : state) Engine::RunFrame();
    Engine::Stop();
}
BENCHMARK(FrameWithoutPicture)->Unit(benchmark::kMicrosecond);
}  // namespace
