/*
 * Turns Direct3D's draw calls into OpenGL's. The setters store what they get, and those for
 * vertices also mark VertexFormat in changes when the attribute layout has to be sent again; the
 * index buffer is bound at once. A draw goes through Prepare, which sends the marked parts and
 * then lets SendShaders pick the pair of shaders, bind its program and refresh its uniforms.
 * Shaders and transforms carry no mark because SendShaders looks at them on every draw.
 */
#include "base/Log.h"
#include "platform/device/DeviceChanges.h"
#include "platform/device/IDirect3DDevice9.h"

namespace Kesk {

using namespace DeviceChanges;

void IDirect3DDevice9::SetVertexShader(IDirect3DShader9* shader) { vertexShader = shader; }

void IDirect3DDevice9::SetPixelShader(IDirect3DShader9* shader) { pixelShader = shader; }

void IDirect3DDevice9::SetTransform(D3DTRANSFORMSTATETYPE type, const Math::Matrix4& matrix) {
    (type == D3DTS_WORLD ? world : type == D3DTS_VIEW ? view : projection) = matrix;
}

void IDirect3DDevice9::SetStreamSource(const com_ptr<IDirect3DBuffer9>& buffer, int offset, int vertexSize) {
    // Keeps the divisions by stride below and in the draws valid. At the first call stride is
    // still 0, but then it differs from vertexSize and the condition ends before its remainder is
    // taken.
    if (vertexSize <= 0) return;
    // Whole vertices are skipped by the draw, which needs no new format then.
    if (vertices != buffer || stride != vertexSize || vertexOffset % stride != offset % vertexSize)
        changes |= VertexFormat;
    vertices = buffer;
    // With a stride of 24, going from offset 48 to 72 leaves the remainder at 0: the layout stays,
    // and the draw starts at vertex 72 / 24 = 3 instead of 2.
    vertexOffset = offset;
    stride = vertexSize;
}

void IDirect3DDevice9::SetFVF(uint32_t format) {
    if (vertexFormat == format) return;
    vertexFormat = format;
    changes |= VertexFormat;
}

void IDirect3DDevice9::SetIndices(const com_ptr<IDirect3DBuffer9>& buffer) {
    if (indices == buffer) return;
    indices = buffer;
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffer ? buffer->buffer : 0);
}

// A draw of n primitives takes n * verticesEach + verticesMore vertices: 4 triangles are 4 * 3 + 0
// = 12 as a list, but 4 * 1 + 2 = 6 as a strip.
struct Primitive {
    GLenum mode;
    int verticesEach, verticesMore;
};

// By D3DPRIMITIVETYPE.
static constexpr Primitive primitives[] = {{}, {GL_POINTS, 1, 0}, {GL_LINES, 2, 0}, {GL_LINE_STRIP, 1, 1},
    {GL_TRIANGLES, 3, 0}, {GL_TRIANGLE_STRIP, 1, 2}, {GL_TRIANGLE_FAN, 1, 2}};

HRESULT IDirect3DDevice9::DrawPrimitive(D3DPRIMITIVETYPE type, int startVertex, int primitiveCount) {
    Primitive primitive = FindRow(primitives, type);
    // GL_POINTS is itself 0, so a mode of 0 means an unknown type except for point lists.
    if (!primitive.mode && type != D3DPT_POINTLIST) return D3DERR_INVALIDCALL;
    if (!Prepare()) return D3DERR_INVALIDCALL;
    glDrawArrays(primitive.mode, vertexOffset / stride + startVertex,
        primitiveCount * primitive.verticesEach + primitive.verticesMore);
    return D3D_OK;
}

HRESULT IDirect3DDevice9::DrawIndexedPrimitive(
    D3DPRIMITIVETYPE type, int baseVertex, int startIndex, int primitiveCount) {
    Primitive primitive = FindRow(primitives, type);
    if (!indices || !Prepare()) return D3DERR_INVALIDCALL;
    // Indices have 16 bits, so startIndex becomes an offset of 2 bytes per index. OpenGL adds the
    // last argument to every index it reads, which covers both the skipped whole vertices and
    // baseVertex.
    glDrawElementsBaseVertex(primitive.mode, primitiveCount * primitive.verticesEach + primitive.verticesMore,
        GL_UNSIGNED_SHORT, reinterpret_cast<void*>(startIndex * 2L), vertexOffset / stride + baseVertex);
    return D3D_OK;
}

// Marks are cleared before the shaders are chosen, since by then the states have reached OpenGL
// even if no program can be linked. False means that nothing may be drawn.
bool IDirect3DDevice9::Prepare() {
    if (!vertices || !stride) return false;
    if (changes & Target) SendTarget();
    if (changes) SendStates();
    if (changes & VertexFormat) SendVertexFormat();
    changes = 0;
    ++statistics.draws;
    return SendShaders();
}

void IDirect3DDevice9::SendVertexFormat() {
    struct Element {
        uint32_t bit;
        int count;
        GLenum type;
        int bytes;
    };
    // By their places in the vertex shader.
    static constexpr Element elements[] = {
        {D3DFVF_XYZ, 3, GL_FLOAT, 12},
        {D3DFVF_NORMAL, 3, GL_FLOAT, 12},
        {D3DFVF_DIFFUSE, GL_BGRA, GL_UNSIGNED_BYTE, 4},
        {D3DFVF_SPECULAR, GL_BGRA, GL_UNSIGNED_BYTE, 4},
        {D3DFVF_TEX1 | D3DFVF_TEX2, 2, GL_FLOAT, 8},
        {D3DFVF_TEX2, 2, GL_FLOAT, 8},
    };
    // glVertexAttribPointer remembers the buffer bound at the time of its call, so this comes
    // before the loop.
    glBindBuffer(GL_ARRAY_BUFFER, vertices->buffer);
    // The elements lie packed in the table's order. Position, diffuse colour and one pair of
    // texture coordinates start at 0, 12 and 16, and a missing element takes no room.
    intptr_t offset = vertexOffset % stride;
    for (GLuint i = 0; i < std::size(elements); ++i) {
        const Element& element = elements[i];
        if (!(vertexFormat & element.bit)) {
            glDisableVertexAttribArray(i);
            continue;
        }
        glEnableVertexAttribArray(i);
        // GL_BGRA as the count matches the byte order of Direct3D's colours and requires
        // normalised bytes, hence the comparison with GL_FLOAT.
        glVertexAttribPointer(
            i, element.count, element.type, element.type != GL_FLOAT, stride, reinterpret_cast<void*>(offset));
        offset += element.bytes;
    }
    ++statistics.states;
}

void IDirect3DDevice9::UseProgram(const ShaderProgram& next) {
    if (program == next.program) return;
    program = next.program;
    glUseProgram(program);
    ++statistics.states;
}

bool IDirect3DDevice9::SendShaders() {
    if (!pixelShader && !fixedPixelShader) MakeFixedPixelShader();
    IDirect3DShader9& vertex = vertexShader ? *vertexShader : *fixedVertexShader;
    IDirect3DShader9& pixel = pixelShader ? *pixelShader : *fixedPixelShader;
    std::string errors;
    ShaderProgram* next = pixel.GetProgram(vertex, errors);
    if (!next) {
        Log(Level::Warning, L"shaders don't fit: %s", StringUtil::FromUtf8(errors));
        return false;
    }
    // glUniform calls write into the bound program, so it has to be bound before those below.
    UseProgram(*next);
    // A program keeps its sampler uniforms, so one round is enough. Names that the shaders don't
    // use give the place -1, which OpenGL ignores.
    if (!std::exchange(next->knowsStages, true))
        for (int i = 0; i < StageCount; ++i)
            glUniform1i(glGetUniformLocation(program, Format("d3d_texture%d", i).c_str()), i);

    // Clip space is 2 wide, so in a viewport of 800 pixels one pixel takes 2 / 800 and half of one
    // 1 / 800. Y is negative because it still points up here; the vertex shader turns it
    // afterwards.
    Math::Vector2 halfPixel{1 / float(viewport.Width), -1 / float(viewport.Height)};
    if (next->halfPixel.Changes(halfPixel)) glUniform2fv(next->halfPixel.place, 1, &halfPixel.x);

    // With the test off, a shader that has it still needs a comparison that lets every pixel
    // through.
    Math::Vector2 alphaTest{float(D3DCMP_ALWAYS), 0};
    if (renderStates[D3DRS_ALPHATESTENABLE])
        alphaTest = {float(renderStates[D3DRS_ALPHAFUNC]), float(renderStates[D3DRS_ALPHAREF])};
    if (next->alphaTest.Changes(alphaTest)) glUniform2fv(next->alphaTest.place, 1, &alphaTest.x);

    if (next->factor.place >= 0) {
        Math::Vector4 factor = ToVector(renderStates[D3DRS_TEXTUREFACTOR]);
        if (next->factor.Changes(factor)) glUniform4fv(next->factor.place, 1, &factor.x);
    }
    if (next->transform.place >= 0) {
        // Rows in memory are OpenGL's columns, so it multiplies column vectors with the same result.
        Math::Matrix4 transform = world * view * projection;
        if (next->transform.Changes(transform)) glUniformMatrix4fv(next->transform.place, 1, false, &transform.m[0][0]);
    }
    return true;
}

void IDirect3DDevice9::MakeFixedPixelShader() {
    std::string errors;
    auto kind = renderStates[D3DRS_ALPHATESTENABLE] ? IDirect3DShader9::TestedPixel : IDirect3DShader9::Pixel;
    // A reference into the map, so that a new shader is stored there as well. Going back to an
    // earlier combination of stages and alpha test then compiles nothing.
    com_ptr<IDirect3DShader9>& shader = fixedPixelShaders[{kind, textureStages}];
    if (!shader) shader = CreateShader(kind, Kesk::MakeFixedPixelShader(textureStages), errors);
    fixedPixelShader = shader;
}

}
