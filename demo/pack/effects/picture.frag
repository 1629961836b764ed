uniform sampler2D tex0;
uniform vec4 fc[1];  // 1: it covers what is below, 0: it shines

in vec2 place;
in vec4 tint;
out vec4 color;

void main() {
    vec4 c = texture(tex0, place) * tint;
    color = vec4(c.rgb * mix(1.0, c.a, fc[0].x), c.a);
}
