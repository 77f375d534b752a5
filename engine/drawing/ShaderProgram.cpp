/*
 * Turns two GLSL sources into one linked program of the device. Each source is compiled by itself,
 * then both are attached and linked. Where a stage fails, the driver's log becomes the text of a
 * std::runtime_error, so a returned handle has linked. An OpenGL context must be current.
 */
#include "engine/drawing/ShaderProgram.h"

#include <epoxy/gl.h>

namespace Engine
{

static GLuint CompileShader(GLenum kind, std::string_view source)
{
    const GLuint shader = glCreateShader(kind);
    const char* const text = source.data();
    // A view need not end in a zero, so its length goes along with it.
    const auto length = GLint(source.size());
    glShaderSource(shader, 1, &text, &length);
    glCompileShader(shader);
    GLint isRight = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &isRight);
    if (isRight) return shader;
    char message[1000]{};
    glGetShaderInfoLog(shader, sizeof message, nullptr, message);
    glDeleteShader(shader);
    throw std::runtime_error(message);
}

unsigned LinkShaderProgram(std::string_view vertexSource, std::string_view fragmentSource)
{
    const GLuint vertex = CompileShader(GL_VERTEX_SHADER, vertexSource), fragment = CompileShader(GL_FRAGMENT_SHADER, fragmentSource);
    const GLuint program = glCreateProgram();
    glAttachShader(program, vertex);
    glAttachShader(program, fragment);
    glLinkProgram(program);
    // An attached shader is only marked by this and lives on until the program lets go of it.
    glDeleteShader(vertex);
    glDeleteShader(fragment);
    GLint isRight = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &isRight);
    if (isRight) return program;
    char message[1000]{};
    glGetProgramInfoLog(program, sizeof message, nullptr, message);
    throw std::runtime_error(message);
}

}
