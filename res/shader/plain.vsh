// Puts a sprite's corner where it belongs. `view` turns places of the screen into the card's own.
attribute vec2 position;
attribute vec2 place;
attribute vec4 tint;
uniform vec4 view;
varying vec4 color;
varying vec2 spot;

void main() {
    gl_Position = vec4(position * view.xy + view.zw, 0.0, 1.0);
    spot = place;
    color = vec4(tint.rgb * tint.a, tint.a);
}
